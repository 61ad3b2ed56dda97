// Writes a picture that any viewer opens: a PNG whose pixels aren't compressed.
#pragma once

#include <cstdint>
#include <fstream>
#include <string>
#include <vector>

class Png {
 public:
  // Pixels of one (grey) or three (red, green, blue) bytes.
  static void write(const std::string& name, const uint8_t* pixels, int step, int width, int height, int channels) {
    std::string rows;  // each begins with the code of its filter: none
    for (int y = 0; y < height; y++)
      rows += '\0' + std::string(reinterpret_cast<const char*>(pixels) + size_t(y) * step, size_t(width) * channels);

    std::string data = "\x78\x01";  // a zlib stream of stored blocks
    for (size_t i = 0; i < rows.size(); i += 65535) {
      size_t n = std::min<size_t>(65535, rows.size() - i);
      data += char(i + n == rows.size());
      data += {char(n), char(n >> 8), char(~n), char(~n >> 8)};
      data.append(rows, i, n);
    }
    uint32_t a = 1, b = 0;
    for (unsigned char c : rows) a = (a + c) % 65521, b = (b + a) % 65521;
    data += bigEndian(b << 16 | a);

    std::ofstream file(name, std::ios::binary);
    file << "\x89PNG\r\n\x1a\n"
         << chunk("IHDR", bigEndian(width) + bigEndian(height) + std::string{8, char(channels == 3 ? 2 : 0), 0, 0, 0})
         << chunk("IDAT", data) << chunk("IEND", "");
  }

 private:
  static std::string bigEndian(uint32_t v) { return {char(v >> 24), char(v >> 16), char(v >> 8), char(v)}; }

  static std::string chunk(const std::string& type, const std::string& data) {
    uint32_t crc = ~0u;
    for (unsigned char c : type + data) {
      crc ^= c;
      for (int bit = 0; bit < 8; bit++) crc = crc >> 1 ^ (crc & 1 ? 0xedb88320 : 0);
    }
    return bigEndian(uint32_t(data.size())) + type + data + bigEndian(~crc);
  }
};
