/* Images enlarged and shrunk. */
#ifndef OLMI_RESIZE_H
#define OLMI_RESIZE_H

#include <olmi/types.h>

#ifdef __cplusplus
extern "C" {
#endif

/* A resize is planned once and then done whole, or in tiles of the destination, which fit together without a seam:

     olmiResizeGetSize_8u(srcSize, dstSize, InterLinear, 0, &planSize, &initBufferSize);
     olmiResizeLinearInit_8u(srcSize, dstSize, plan);                    // plan: planSize bytes
     olmiResizeGetBufferSize_8u(plan, tileSize, 1, &bufferSize);         // for one channel
     olmiResizeGetSrcOffset_8u(plan, tileOffset, &srcOffset);            // {0, 0} for the tile at {0, 0}
     olmiResizeLinear_8u_C1R(src, srcStep, dst, dstStep, tileOffset, tileSize, BorderReplicate, 0, plan, buffer);

   Plans and queries of the functions ending in _L don't go with the others. */

/* Queries.
   GetSize: the bytes of a plan and of its Init function's buffer; with `antialiasing`, for the Antialiasing functions.
   InterNearest and InterSuper have none: they give WarnNoAntialiasing, and the sizes are those of a plain plan.
   GetBufferSize: the bytes of a working function's buffer for a tile of dstSize pixels.
   GetBorderSize: how many source pixels the taps reach beyond an edge, and a tile's source beyond its own.
   GetSrcOffset: the source pixel that `src` points to for a tile at dstOffset.
   GetSrcRoi: that pixel, and the size of the tile's source without the border.

   Checks:
   GetSize: pointers, sizes (WarnNothingToDo for 0, ErrSize below), interpolation (InterNearest, InterLinear,
   InterCubic, InterSuper, InterLanczos); in _L then the type and the limit of 0x1fffffff pixels; arguments that don't
   go together (ErrNotSupported), and how small the source may be: 2 pixels each way for InterLinear, 4 for InterCubic
   and InterLanczos, as large as the destination for InterSuper (ErrSize).
   GetBufferSize: pointers, the size (0), the plan (ErrPlanMismatch), the channels, the size (below 0).
   The others: pointers, for GetSrcRoi the size (ErrSize), the plan, the offset (ErrOutOfRange). */
OLMI_API StatusCode olmiResizeGetSize_8u(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, int* planSize, int* initBufferSize);
/* The caller provides the memory for both blocks; no function here allocates or frees a plan. Take
   the size from the function of the same type as the Init that will fill the plan: linear plans
   come in three kinds, so a size got for 16u says nothing about one for 8u or 64f. */
OLMI_API StatusCode olmiResizeGetSize_16u(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, int* planSize, int* initBufferSize);
/* initBufferSize has to be a real pointer even where no buffer follows: pointers are checked
   before the interpolation is looked at. The Inits of nearest, linear and super have no initBuffer
   parameter; those of cubic, Lanczos and the antialiasing kernels do. */
OLMI_API StatusCode olmiResizeGetSize_16s(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, int* planSize, int* initBufferSize);
/* The order of the checks decides which status comes back when several things are wrong. A source
   of 0 x 5 pixels with an unknown interpolation gives WarnNothingToDo, for sizes come first. A
   source 3 pixels wide passes for InterLinear, which needs 2, and gives ErrSize for InterCubic,
   which needs 4. For InterSuper, 100 x 100 to 100 x 101 is ErrSize, since one side grows. */
OLMI_API StatusCode olmiResizeGetSize_32f(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, int* planSize, int* initBufferSize);
/* Of the Init and working functions below, the linear ones alone have forms for 64f. A size asked
   for here is therefore of use with InterLinear and without antialiasing. */
OLMI_API StatusCode olmiResizeGetSize_64f(RoiSize srcSize, RoiSize dstSize, int interpolation, uint32_t antialiasing, int* planSize, int* initBufferSize);
/* One function stands for the typed ones above: dataType takes the place of the suffix, and the
   same value belongs in the Init_L call that follows. The limit of 0x1fffffff is 536,870,911
   pixels. It is checked after the interpolation, so a wrong interpolation shows first. Sizes come
   back as int64_t and shouldn't be narrowed to int before allocating. */
OLMI_API StatusCode olmiResizeGetSize_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, int interpolation, uint32_t antialiasing, int64_t* planSize, int64_t* initBufferSize);
/* The plan is read here, so its Init must have run first; a block that was merely allocated is no
   plan yet. `channels` is the number in the name of the working function: 1 for C1R, 3 for C3R, 4
   for C4R. A tile with a side of 0 is noticed before the plan is looked at, a negative side after
   the channels. */
OLMI_API StatusCode olmiResizeGetBufferSize_8u(const ResizePlan* plan, RoiSize dstSize, uint32_t channels, int* bufferSize);
/* The answer holds for one tile size and one number of channels. If the last tiles of a row or
   column are smaller, or the same plan serves both C1R and C3R, ask again for each case and
   allocate the largest answer. */
OLMI_API StatusCode olmiResizeGetBufferSize_16u(const ResizePlan* plan, RoiSize dstSize, uint32_t channels, int* bufferSize);
OLMI_API StatusCode olmiResizeGetBufferSize_16s(const ResizePlan* plan, RoiSize dstSize, uint32_t channels, int* bufferSize);
/* The buffer is scratch memory that the working function writes, while it takes the plan as const.
   Two calls that run at the same time, say for two tiles of one image, therefore need a buffer
   each. */
OLMI_API StatusCode olmiResizeGetBufferSize_32f(const ResizePlan* plan, RoiSize dstSize, uint32_t channels, int* bufferSize);
OLMI_API StatusCode olmiResizeGetBufferSize_64f(const ResizePlan* plan, RoiSize dstSize, uint32_t channels, int* bufferSize);
/* Goes with plans from the Init functions ending in _L. The typed queries above report through an
   int, this one through an int64_t, so that a large tile doesn't force the size into 32 bits. */
OLMI_API StatusCode olmiResizeGetBufferSize_L(const ResizePlan* plan, RoiSizeL dstSize, uint32_t channels, int64_t* bufferSize);
/* Depends on the plan alone, not on a tile, so one call serves a whole set of tiles. The numbers
   matter to a caller who adds in-memory flags to `border`: on those sides, that many source pixels
   must be readable beyond the edge. They also tell how much to keep around a tile's source when it
   is copied out of the image. */
OLMI_API StatusCode olmiResizeGetBorderSize_8u(const ResizePlan* plan, ResizeBorderSize* borderSize);
OLMI_API StatusCode olmiResizeGetBorderSize_16u(const ResizePlan* plan, ResizeBorderSize* borderSize);
OLMI_API StatusCode olmiResizeGetBorderSize_16s(const ResizePlan* plan, ResizeBorderSize* borderSize);
/* An example of the reach with linear taps, enlarging 4 pixels to 8: the centre of destination
   pixel 0 lies at 0.5 * 4 / 8 = 0.25, left of the middle of source pixel 0 at 0.5. The two nearest
   pixels are then -1 and 0, and the first of them is beyond the edge. */
OLMI_API StatusCode olmiResizeGetBorderSize_32f(const ResizePlan* plan, ResizeBorderSize* borderSize);
OLMI_API StatusCode olmiResizeGetBorderSize_64f(const ResizePlan* plan, ResizeBorderSize* borderSize);
/* Reports through the same ResizeBorderSize as the typed forms; unlike offsets and sizes, the
   border has no wider type for _L. */
OLMI_API StatusCode olmiResizeGetBorderSize_L(const ResizePlan* plan, ResizeBorderSize* borderSize);
/* The offset is in pixels of the source, and moving the pointer is the caller's work; the working
   functions don't add it to `src`. For 8u with three channels, a step of 300 and srcOffset {10,
   4}, `src` moves by 4 * 300 + 10 * 3 = 1230 bytes. `dst` has to be moved to the tile in the same
   way, although dstOffset is passed as well. */
OLMI_API StatusCode olmiResizeGetSrcOffset_8u(const ResizePlan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
/* Steps are in bytes, so with wider elements it is simplest to move a byte pointer and cast it
   back. For 16u with three channels, a step of 600 and srcOffset {10, 4}: 4 * 600 + 10 * 3 * 2 =
   2460 bytes. Adding the step to a uint16_t pointer would go twice as far down. */
OLMI_API StatusCode olmiResizeGetSrcOffset_16u(const ResizePlan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
OLMI_API StatusCode olmiResizeGetSrcOffset_16s(const ResizePlan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
/* dstOffset must lie in the planned destination, or the answer is ErrOutOfRange. The plan is
   checked before it, because the destination's size is known from the plan and not from a
   parameter. */
OLMI_API StatusCode olmiResizeGetSrcOffset_32f(const ResizePlan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
OLMI_API StatusCode olmiResizeGetSrcOffset_64f(const ResizePlan* plan, PixelPoint dstOffset, PixelPoint* srcOffset);
OLMI_API StatusCode olmiResizeGetSrcOffset_L(const ResizePlan* plan, PixelPointL dstOffset, PixelPointL* srcOffset);
/* With InterSuper and a width that goes from 100 to 50, a tile at 10 that is 20 wide covers source
   pixels 20 to 59: offset 20, width 40. Where the ratio isn't whole, the sources of neighbouring
   tiles overlap. From 5 to 2, pixel 0 covers 0 to 2.5 and pixel 1 covers 2.5 to 5, so both need
   source pixel 2. */
OLMI_API StatusCode olmiResizeGetSrcRoi_8u(const ResizePlan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
OLMI_API StatusCode olmiResizeGetSrcRoi_16u(const ResizePlan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
/* The border is left out of srcSize on purpose of the caller's bookkeeping: for kernels with taps,
   a block of just this size isn't enough at a seam. Add what GetBorderSize tells on the sides
   where the image goes on. */
OLMI_API StatusCode olmiResizeGetSrcRoi_16s(const ResizePlan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
OLMI_API StatusCode olmiResizeGetSrcRoi_32f(const ResizePlan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
OLMI_API StatusCode olmiResizeGetSrcRoi_64f(const ResizePlan* plan, PixelPoint dstOffset, RoiSize dstSize, PixelPoint* srcOffset, RoiSize* srcSize);
/* Both results are outputs of the wide types, so offset and size can be passed on to a working
   function ending in _L without narrowing. */
OLMI_API StatusCode olmiResizeGetSrcRoi_L(const ResizePlan* plan, PixelPointL dstOffset, RoiSizeL dstSize, PixelPointL* srcOffset, RoiSizeL* srcSize);

/* The working functions write the tile of dstSize pixels at dstOffset; `dst` points to its first pixel, `src` to the
   first pixel of its source. Pixels beyond the destination are left out, with WarnRoiClipped if the tile is larger than
   it.

   `border` tells what taps find beyond the source: with BorderReplicate, copies of the edge pixels, with flags added
   for sides where the whole source goes on in memory, BorderInMem for all of them. Seams between tiles need no flags.
   borderValue isn't used.

   Checks: border (ErrBorder), pointers, size (WarnNothingToDo for 0), plan (ErrPlanMismatch), size (below 0), steps
   (ErrStep unless multiples of the element), offset (ErrOutOfRange), and that the plan is one for this interpolation
   (ErrNotSupported with antialiasing, else ErrPlanMismatch) and type.
   Of the Inits: pointers, sizes as in GetSize, then in _L the type and the limit. */

/* Nearest: each pixel is a copy of the source pixel under its centre, or of the left or upper one of two that meet
   there. One plan serves all types. */
OLMI_API StatusCode olmiResizeNearestInit_8u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* The centre of destination pixel x lies at (x + 0.5) * srcWidth / dstWidth. From 6 to 4 pixels,
   the centres are 0.75, 2.25, 3.75 and 5.25, which picks source pixels 0, 2, 3 and 5. From 4 to 2,
   they are 1.0 and 3.0, just where two pixels meet; the left one is taken, which gives pixels 0
   and 2. Rows are chosen in the same way. */
OLMI_API StatusCode olmiResizeNearestInit_16u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* Since the plan holds for the types in common, one filled here also serves the 8u, 16u and 32f
   functions without _L. Sharing stops at _L: those functions need a plan from
   olmiResizeNearestInit_L. */
OLMI_API StatusCode olmiResizeNearestInit_16s(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
OLMI_API StatusCode olmiResizeNearestInit_32f(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* There is no initBuffer, though GetSize_L still wants a place to report its size. An image of 0
   pixels gives WarnNothingToDo before dataType is checked. */
OLMI_API StatusCode olmiResizeNearestInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, ResizePlan* plan);
/* There is no border parameter because none is needed: the centre of a destination pixel falls
   inside the source, so the pixel copied is one of the source's own. A tile that sticks out is
   cut. With a destination 100 wide, a tile at 96 that is 32 wide writes the four pixels 96 to 99.
   WarnRoiClipped speaks of tiles larger than the destination, so don't rely on it to notice such a
   cut. */
OLMI_API StatusCode olmiResizeNearest_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Offsets, sizes and steps are wide, the rest is as in the form without _L. The plan has to come
   from the Init ending in _L, and the buffer size from olmiResizeGetBufferSize_L; the two families
   of plans aren't interchangeable. */
OLMI_API StatusCode olmiResizeNearest_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Widths and offsets count pixels, not elements: a tile 100 wide takes 300 bytes of a row here.
   The three channels lie side by side and are copied together from one source pixel. */
OLMI_API StatusCode olmiResizeNearest_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Ask GetBufferSize with 4 channels. The fourth channel is copied with the others; no parameter
   singles it out as one to be kept or skipped. */
OLMI_API StatusCode olmiResizeNearest_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Steps are in bytes even though the pointers are to uint16_t, and must be multiples of 2: a step
   of 301 gives ErrStep. The size, when it isn't 0, and the plan are looked at before the steps, so
   a bad plan hides a bad step. */
OLMI_API StatusCode olmiResizeNearest_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
/* An int step ends at 2,147,483,647 bytes. A row of 300,000,000 pixels of this kind takes
   300,000,000 * 4 * 2 = 2,400,000,000 bytes, so its step fits the _L form and not the other one. */
OLMI_API StatusCode olmiResizeNearest_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Values are copied and not computed, so negative ones need no care and no rounding takes place. */
OLMI_API StatusCode olmiResizeNearest_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Steps must be multiples of 4 bytes here. The copied values are those of the source, with no
   scaling to a fixed range. */
OLMI_API StatusCode olmiResizeNearest_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeNearest_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);

/* Linear: a mean of the four pixels around the centre. Plans are for 8u, for 64f, or for all others. */
OLMI_API StatusCode olmiResizeLinearInit_8u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* 16u, 16s and 32f share one kind of linear plan, so one filled here also serves
   olmiResizeLinear_16s and olmiResizeLinear_32f. It is refused by the functions for 8u and 64f,
   whose plans are of their own kinds. */
OLMI_API StatusCode olmiResizeLinearInit_16u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* How a pixel gets its weights, from 4 to 8 pixels: the centre of pixel 1 lies at 1.5 * 4 / 8 =
   0.75. Less the 0.5 to the middle of a source pixel, that is 0.25 of the way from pixel 0 to
   pixel 1, so they count 0.75 and 0.25. Pixel 0 falls at -0.25; with BorderReplicate, the missing
   pixel -1 is a copy of pixel 0, and the result is pixel 0 itself. */
OLMI_API StatusCode olmiResizeLinearInit_16s(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* Both axes are weighted alike and the weights multiply. With 0.25 of the way across and 0.25
   down, the four pixels count 0.5625, 0.1875, 0.1875 and 0.0625, which add up to 1. */
OLMI_API StatusCode olmiResizeLinearInit_32f(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* A plan from here serves the 64f functions and no others. Take its size from
   olmiResizeGetSize_64f, not from the 32f form. */
OLMI_API StatusCode olmiResizeLinearInit_64f(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* dataType matters more here than for the other interpolations: it settles which of the three
   kinds of plan is written. Changing the type of the images later, say from 8u to 16u, needs a new
   plan. */
OLMI_API StatusCode olmiResizeLinearInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, ResizePlan* plan);
/* The plan is only read, so it can be kept and used again for further images of the planned sizes.
   borderValue may be 0, as in the example at the top. `border` is checked before the pointers and
   sizes, so a wrong one gives ErrBorder even for an empty tile. */
OLMI_API StatusCode olmiResizeLinear_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Use a plan from olmiResizeLinearInit_L made for 8u, and offsets from olmiResizeGetSrcOffset_L,
   which come in the type that the caller needs to move `src`. */
OLMI_API StatusCode olmiResizeLinear_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* At a seam inside the image, the taps read past the tile's own source, for no flag tells them not
   to. `src` must therefore point into the whole image, or into a copy that keeps the border pixels
   around the tile's source. A copy of just the size that GetSrcRoi gives would be read beyond its
   end. */
OLMI_API StatusCode olmiResizeLinear_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The flags describe the edges of the whole source, not of the tile. If the source is a cut-out
   whose left side has more of a larger image next to it, the flag for that side lets the taps use
   those pixels instead of copies of the edge. The same `border` then goes with all tiles of the
   image. */
OLMI_API StatusCode olmiResizeLinear_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The plan must be of the kind shared by 16u, 16s and 32f. One from olmiResizeLinearInit_8u
   doesn't do, even for images of the same sizes. */
OLMI_API StatusCode olmiResizeLinear_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* A mean with weights from 0 to 1 stays between the smallest and the largest of its four pixels.
   Linear results thus can't leave the range of the source, which isn't so for the cubic and
   Lanczos kernels below. */
OLMI_API StatusCode olmiResizeLinear_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Shares its plan with 16u and 16s, so an image converted from 16u to float can be resized with
   the plan made for the original. */
OLMI_API StatusCode olmiResizeLinear_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Steps must be multiples of 8 bytes. The plan has to come from olmiResizeLinearInit_64f; the one
   for 32f is of another kind, although both types are floating-point. */
OLMI_API StatusCode olmiResizeLinear_64f_C1R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_64f_C1R_L(const double* src, int64_t srcStep, double* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_64f_C3R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_64f_C3R_L(const double* src, int64_t srcStep, double* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLinear_64f_C4R(const double* src, int srcStep, double* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* For this type, dataType in olmiResizeGetSize_L and olmiResizeLinearInit_L must both have named
   64f. A row of four channels takes 32 bytes a pixel, so an int step is used up at about 67
   million pixels. */
OLMI_API StatusCode olmiResizeLinear_64f_C4R_L(const double* src, int64_t srcStep, double* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const double* borderValue, const ResizePlan* plan, uint8_t* buffer);

/* Cubic: 4 x 4 pixels, weighted by the cubic with the parameters B and C: 0 and 0.5 give the Catmull-Rom spline, 1 and
   0 the B-spline, which smooths, 1/3 and 1/3 lie between them. One plan serves all types. */
OLMI_API StatusCode olmiResizeCubicInit_8u(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* GetSize doesn't ask for B and C, so changing them needs no new size, but it does need a new
   Init: the working functions have no such parameters and find the weights through the plan.
   initBuffer belongs to this call and isn't passed to the working functions. */
OLMI_API StatusCode olmiResizeCubicInit_16u(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* B decides whether source pixels survive where a centre falls exactly on one. With B = 0, the
   pixel there counts 1 and its neighbours 0, so it is kept. With B = 1 and C = 0, it counts 4/6
   and the neighbours 1/6 each, so that even an image resized to its own size is smoothed. */
OLMI_API StatusCode olmiResizeCubicInit_16s(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* Halfway between two pixels, the four weights are -1/16, 9/16, 9/16, -1/16 for B = 0 and C = 0.5;
   1/48, 23/48, 23/48, 1/48 for B = 1 and C = 0; and -5/144, 77/144, 77/144, -5/144 for 1/3 and
   1/3. They add up to 1 in all three cases, so flat areas keep their value. */
OLMI_API StatusCode olmiResizeCubicInit_32f(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* dataType stands between the sizes and paramB. C converts numbers silently, so arguments in the
   order of the typed forms may still compile in part; check the order when moving a call to _L. */
OLMI_API StatusCode olmiResizeCubicInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* The outer weights can be negative, so the exact sum may leave the range of the source. With B =
   0 and C = 0.5, halfway between the middle two of 0, 255, 255, 255, it is 255 * 17/16, about
   270.9, which 8 bits can't hold. The B-spline has no negative weights and stays in range. */
OLMI_API StatusCode olmiResizeCubic_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Four taps reach further past an edge than the two of linear. From 4 to 8 pixels, destination
   pixel 0 lies at -0.25 and takes source pixels -2 to 1, two of them beyond the edge. Rows above
   the first are needed in the same way. */
OLMI_API StatusCode olmiResizeCubic_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The plan may come from the cubic Init of another type, as long as neither is of the _L family. A
   linear plan for the same sizes gives ErrPlanMismatch. */
OLMI_API StatusCode olmiResizeCubic_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Overshoot goes both ways here: next to a sharp step, a result may be lower than the lowest
   source pixel as well as higher than the highest. */
OLMI_API StatusCode olmiResizeCubic_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* With negative weights, don't expect results to stay between the smallest and largest source
   values. An image of floats from 0 to 1 may need clamping by the caller afterwards, if later
   steps count on that range. */
OLMI_API StatusCode olmiResizeCubic_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeCubic_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The _L query for the buffer has no type parameter; it takes the plan, the tile and the channels,
   here 4. The plan made by olmiResizeCubicInit_L is what ties these calls together. */
OLMI_API StatusCode olmiResizeCubic_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);

/* Lanczos: 4 x 4 or 6 x 6 pixels, for a kernel with numLobes = 2 or 3 (else ErrNotSupported, found before a source that
   is too small; in _L after the type). Sharp edges may overshoot. One plan serves all types. */
OLMI_API StatusCode olmiResizeLanczosInit_8u(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* GetSize isn't told numLobes, so the one size it gives has to do for 2 and for 3. What differs
   shows once the plan is filled: ask for the border and the buffer after Init, with the plan that
   will be used. */
OLMI_API StatusCode olmiResizeLanczosInit_16u(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* Halfway between two pixels, the kernel of 2 lobes is about 0.573 at the two inner taps and
   -0.064 at the outer ones. The one of 3 lobes is about 0.608, then -0.135, then 0.024. The sign
   changes from lobe to lobe; the negative parts keep edges sharp and are also what makes them
   overshoot. */
OLMI_API StatusCode olmiResizeLanczosInit_16s(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* A source of 4 pixels is enough even for 3 lobes, although six taps don't fit into it. At least
   two of the six then lie beyond an edge, wherever the centre is, and are filled as `border`
   tells. With numLobes = 4 and a source of 3 pixels, the status is ErrNotSupported, not ErrSize. */
OLMI_API StatusCode olmiResizeLanczosInit_32f(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* Here a wrong dataType is reported before a wrong numLobes, the other way round from
   olmiResizeAntialiasingLanczosInit_L. Code that tells errors apart by status must not assume one
   order for both. */
OLMI_API StatusCode olmiResizeLanczosInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* numLobes isn't a parameter, for it is settled by the plan. A cubic plan doesn't fit here, even
   though the kernel of 2 lobes takes 4 x 4 pixels just as the cubic does. */
OLMI_API StatusCode olmiResizeLanczos_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* With 3 lobes, a pixel draws on 36 source pixels instead of 16, and the taps go one pixel further
   each way. Where sides are marked as in memory, the memory beyond them has to hold that extra row
   and column. */
OLMI_API StatusCode olmiResizeLanczos_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* As with the cubic, the exact sum near a sharp step may fall outside the values of the source,
   below as well as above. */
OLMI_API StatusCode olmiResizeLanczos_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Ringing beside sharp edges may leave values a little below the smallest source value, so data
   that must not be negative, such as input to a square root, should be checked after the resize. */
OLMI_API StatusCode olmiResizeLanczos_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeLanczos_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);

/* Super: every pixel becomes the mean of the source pixels that it covers. The destination is no larger than the source
   either way (ErrSize). One plan serves all types. There is no border; `src` points to the first pixel that the tile
   covers. */
OLMI_API StatusCode olmiResizeSuperInit_8u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* A destination pixel spans srcWidth / dstWidth source pixels, and those cut by its edge count in
   part. From 5 to 2, it spans 2.5: pixel 0 is (s0 + s1 + 0.5 * s2) / 2.5 and pixel 1 is (0.5 * s2
   + s3 + s4) / 2.5. Source pixel 2 is shared, and no part of the source is lost. */
OLMI_API StatusCode olmiResizeSuperInit_16u(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* In two dimensions, the shares multiply. From 5 x 5 to 2 x 2, a pixel covers 6.25 source pixels:
   one that is wholly covered counts 1 / 6.25 = 0.16, one covered by half 0.08, and the one at the
   corner, covered by a quarter, 0.04. */
OLMI_API StatusCode olmiResizeSuperInit_16s(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* Equal sizes along an axis are allowed, so 100 x 100 to 50 x 100 is fine. Along the axis that
   stays, a destination pixel covers just one source pixel, and values are averaged along the other
   axis alone. */
OLMI_API StatusCode olmiResizeSuperInit_32f(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan);
/* A destination that is larger one way is refused before the type and the limit are looked at,
   because the sizes are checked as in GetSize first. */
OLMI_API StatusCode olmiResizeSuperInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, ResizePlan* plan);
/* No border is needed since the area a pixel covers lies within the source. The tile's source from
   GetSrcRoi is therefore complete in itself and may be copied out alone, unlike that of the
   kernels with taps. */
OLMI_API StatusCode olmiResizeSuper_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* The weights are shares of an area, so none is negative, and the mean can't leave the range of
   the pixels it is made from. */
OLMI_API StatusCode olmiResizeSuper_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Positive and negative values can cancel out: pixels of -100 and 100 covered in equal parts have
   the mean 0. To average magnitudes, take absolute values before the resize. */
OLMI_API StatusCode olmiResizeSuper_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
/* Neighbouring tiles may both read the source pixels at a seam where the ratio isn't whole. They
   write separate parts of the destination, though, so they can be done in either order. */
OLMI_API StatusCode olmiResizeSuper_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeSuper_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, const ResizePlan* plan, uint8_t* buffer);

/* Antialiasing: for images that shrink. Along an axis that shrinks, the kernel of the linear, the cubic or the Lanczos
   interpolation grows with the ratio, so that every source pixel counts; along the others it is as above. The queries
   above serve these functions, too, with `antialiasing` set. One plan serves all types; Init functions take a source of
   any size, though GetSize doesn't, and check numLobes before the type. Pixels of integers that need what lies beyond
   an edge are rounded toward zero. */
OLMI_API StatusCode olmiResizeAntialiasingLinearInit(RoiSize srcSize, RoiSize dstSize, ResizePlan* plan, uint8_t* initBuffer);
/* How the kernel grows: from 100 to 25 pixels, the ratio is 4, so linear takes about 2 * 4 = 8
   source pixels along that axis instead of 2. If the height goes from 100 to 200 in the same call,
   that axis doesn't shrink and keeps its 2 taps. Without the growth, half the source pixels of a
   row would go unused at this ratio. */
OLMI_API StatusCode olmiResizeAntialiasingLinearInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, ResizePlan* plan, uint8_t* initBuffer);
/* With a ratio of 4, the cubic's 4 taps become about 16. Take both sizes from a GetSize call with
   InterCubic and `antialiasing` set; those got without it are for the plain plan, whose taps don't
   grow. */
OLMI_API StatusCode olmiResizeAntialiasingCubicInit(RoiSize srcSize, RoiSize dstSize, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* The plan serves all types, yet dataType is still checked. The plain form has neither that
   parameter nor a type in its name, so any typed GetSize with the same arguments leads up to it,
   but not GetSize_L. */
OLMI_API StatusCode olmiResizeAntialiasingCubicInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, float paramB, float paramC, ResizePlan* plan, uint8_t* initBuffer);
/* At a ratio of 4, 3 lobes take about 6 * 4 = 24 source pixels along the axis. A source smaller
   than the kernel is accepted here, but olmiResizeGetSize still answers ErrSize below 4 pixels, so
   a caller with such a source gets no plan size from it. */
OLMI_API StatusCode olmiResizeAntialiasingLanczosInit(RoiSize srcSize, RoiSize dstSize, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* A wrong numLobes is found before a wrong dataType; olmiResizeLanczosInit_L does it the other way
   round. */
OLMI_API StatusCode olmiResizeAntialiasingLanczosInit_L(RoiSizeL srcSize, RoiSizeL dstSize, int dataType, int numLobes, ResizePlan* plan, uint8_t* initBuffer);
/* One working function serves all three kernels, for the choice between linear, cubic and Lanczos
   lies in the plan. Nothing in the call shows which one is used, so a mix-up of two antialiasing
   plans for the same sizes goes unnoticed here. */
OLMI_API StatusCode olmiResizeAntialiasing_8u_C1R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_8u_C1R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The border grows with the kernel. From 100 to 25 with linear, the centre of pixel 0 lies at 2.0
   and the kernel reaches 4 to each side, from -2 to 6, so two source pixels beyond the edge are
   needed. Cubic reaches 8 to each side, which makes it six. Get the numbers from GetBorderSize
   before marking a side as in memory. */
OLMI_API StatusCode olmiResizeAntialiasing_8u_C3R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_8u_C3R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_8u_C4R(const uint8_t* src, int srcStep, uint8_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_8u_C4R_L(const uint8_t* src, int64_t srcStep, uint8_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint8_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Rounding toward zero at the edges makes those pixels slightly darker on average: an exact 99.8
   becomes 99. Tests that compare an edge pixel with a value rounded to the nearest must allow for
   a difference of 1. */
OLMI_API StatusCode olmiResizeAntialiasing_16u_C1R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16u_C1R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16u_C3R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16u_C3R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16u_C4R(const uint16_t* src, int srcStep, uint16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16u_C4R_L(const uint16_t* src, int64_t srcStep, uint16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const uint16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* Toward zero isn't the same as down: near an edge, 7.6 becomes 7 and -7.6 becomes -7. Positive
   values shrink and negative ones grow, so an image with both isn't shifted in one direction. */
OLMI_API StatusCode olmiResizeAntialiasing_16s_C1R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16s_C1R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16s_C3R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16s_C3R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16s_C4R(const int16_t* src, int srcStep, int16_t* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_16s_C4R_L(const int16_t* src, int64_t srcStep, int16_t* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const int16_t* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The rounding at edges concerns integers and not this type. Cubic and Lanczos kernels keep their
   negative weights when they grow, so values outside the range of the source remain possible. */
OLMI_API StatusCode olmiResizeAntialiasing_32f_C1R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_32f_C1R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_32f_C3R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_32f_C3R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
OLMI_API StatusCode olmiResizeAntialiasing_32f_C4R(const float* src, int srcStep, float* dst, int dstStep, PixelPoint dstOffset, RoiSize dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);
/* The calls that belong together are GetSize_L with `antialiasing` set, one of the three
   antialiasing Inits ending in _L, GetBufferSize_L with 4 channels, GetSrcOffset_L for the tile,
   and then this one. */
OLMI_API StatusCode olmiResizeAntialiasing_32f_C4R_L(const float* src, int64_t srcStep, float* dst, int64_t dstStep, PixelPointL dstOffset, RoiSizeL dstSize, uint32_t border, const float* borderValue, const ResizePlan* plan, uint8_t* buffer);

/* ResizeFilter: a kernel of three lobes for bytes of one channel, FilterHann or FilterLanczos, with weights in whole
   parts of 512 or 256. It grows with the ratio where an image shrinks. GetSize tells the bytes of a plan. Only one call
   at a time may use a plan. An image may be smaller than planned; the ratio is then the planned one.

   Checks:
   GetSize: sizes, the kind (ErrNotSupported), the pointer, and that an int can hold the size (ErrSizeOverflow).
   Init: the pointer, sizes, the kind, the same limit.
   The work: pointers, source step and size, destination step and size, the plan, and that it is for images as large as
   these (ErrPlanMismatch).

     olmiResizeFilterGetSize_8u_C1R(srcSize, dstSize, FilterLanczos, &planSize);
     olmiResizeFilterInit_8u_C1R(plan, srcSize, dstSize, FilterLanczos);
     olmiResizeFilter_8u_C1R(src, srcStep, srcSize, dst, dstStep, dstSize, plan); */
OLMI_API StatusCode olmiResizeFilterGetSize_8u_C1R(RoiSize srcSize, RoiSize dstSize, int filterKind, int* planSize);
/* Sizes and kind must be those given to GetSize, for the caller's block is as large as they asked
   for and Init isn't told its length. A ResizeFilterPlan is a type of its own and doesn't go with
   the queries above. As weights are whole parts, they are slightly off: with 256 parts, 0.1
   becomes 26 / 256, about 0.1016. */
OLMI_API StatusCode olmiResizeFilterInit_8u_C1R(ResizeFilterPlan* plan, RoiSize srcSize, RoiSize dstSize, int filterKind);
/* The plan isn't const and there is no buffer parameter, so threads need a plan each, unlike with
   the functions above. There are no tiles and no border either: a call does a whole image. Planned
   for 200 to 100, the ratio is 2, so a source 100 wide fills 50 pixels. With a destination 80
   wide, pixel 60 still looks at the source near 121, beyond its end. */
OLMI_API StatusCode olmiResizeFilter_8u_C1R(const uint8_t* src, int srcStep, RoiSize srcSize, uint8_t* dst, int dstStep, RoiSize dstSize, ResizeFilterPlan* plan);

#ifdef __cplusplus
}
#endif

#endif
