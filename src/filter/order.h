// Orders of additions, written down. Where results have to agree to the last bit with sums that were made in a certain
// order, a line of text says which.
#pragma once

#include "core/math.h"

namespace olmi {

// Two formulas for groups of one tap, two for groups of 2, and so on: the first sum, and one that adds to the sum B so
// far, which begins as -0.0. Digits are the places of taps in the group. A tap alone is a product; what stands behind
// it is added to its product, rounded once: "21+30B" is fma(2, product(1)) + fma(3, fma(0, B)).
struct Formulas {
  char text[160]{};
  template <int n>
  constexpr Formulas(const char (&from)[n]) {
    for (int i = 0; i < n; i++) text[i] = from[i];
  }
};

// An order for correlate(), for masks that aren't turned round. Sums that read more than they compute do better if they
// know how many samples apart neighbours stand: then these come from registers.
template <Formulas all, bool rowByRow = false, int samplesApart = 0>
struct Written {
  static constexpr bool chain = false, byRows = rowByRow;
  static constexpr int apart = samplesApart;

  template <int n, class K, class V>
  [[gnu::always_inline]] static V add(V sum, const K* k, const V (&s)[n], bool first) {
    constexpr int alone = formula(2 * n - 2), more = formula(2 * n - 1);
    const Group<n, K, V> group{sum, k, s};
    return !isSame(alone, more) && first ? group.template total<alone>() : group.template total<more>();
  }

 private:
  static constexpr bool startsTerm(char c) { return c == 'B' || c == '(' || (c >= '0' && c <= '9'); }

  // Where the n-th formula begins.
  static constexpr int formula(int n) {
    int at = 0;
    for (; n > 0; n--) {
      while (all.text[at] != ' ') at++;
      while (all.text[at] == ' ') at++;
    }
    return at;
  }
  // Whether two formulas differ in the sum so far alone.
  static constexpr bool isSame(int first, int more) {
    for (;; first++, more++) {
      if (all.text[more] == 'B') more++;
      if (all.text[first] != all.text[more]) return all.text[first] == ' ' && all.text[more] == 0;
      if (all.text[first] == ' ') return true;
    }
  }
  // Where the term ends that begins at `at`.
  static constexpr int end(int at) {
    while (all.text[at] != '(' && all.text[at] != 'B' && startsTerm(all.text[at + 1])) at++;
    if (all.text[at] == '(')
      for (int open = 1; open > 0; open += (all.text[at] == '(') - (all.text[at] == ')')) at++;
    return at + 1;
  }

  template <int n, class K, class V>
  struct Group {
    V sum;
    const K* k;
    const V (&s)[n];

    // Taps are numbers for all lanes, or vectors themselves.
    static V vector(V tap) { return tap; }
    static V vector(Element<V> tap) { return tap; }

    template <int at>
    [[gnu::always_inline]] V total() const {
      if constexpr (all.text[end(at)] == '+')
        return term<at>() + total<end(at) + 1>();
      else
        return term<at>();
    }
    template <int at>
    [[gnu::always_inline]] V term() const {
      constexpr char c = all.text[at];
      if constexpr (c == '(') return total<at + 1>();
      if constexpr (c == 'B') return sum;
      if constexpr (c >= '0' && c <= '9') {
        const V tap = vector(k[c - '0']);
        if constexpr (startsTerm(all.text[at + 1]))
          return fma(s[c - '0'], tap, term<at + 1>());
        else
          return s[c - '0'] * tap;
      }
    }
  };
};

}  // namespace olmi
