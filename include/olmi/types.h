/* The codes and records that every olmi function shares. Usable from C and C++. */
#ifndef OLMI_TYPES_H
#define OLMI_TYPES_H

#include <stdint.h>

#define OLMI_API __attribute__((visibility("default")))

/* The status that a function returns: 0 for success, below 0 an error, above 0 a warning (the work was done, partly
   done, or there was nothing to do). Checks run in a fixed order and the first that fails decides. */
typedef int32_t StatusCode;
enum {
  Ok = 0,
  WarnNothingToDo = 1,     /* a width, height or depth is 0; for some families that is ErrSize */
  WarnSqrtNegative = 3,    /* square root of a negative value */
  WarnDivByZero = 6,       /* a divisor is 0 */
  WarnLogZero = 7,         /* logarithm of 0 */
  WarnLogNegative = 8,     /* logarithm of a negative value */
  WarnOverflow = 12,       /* an exponential is above the range of its type */
  WarnUnderflow = 17,      /* an exponential is below the normal range of its type */
  WarnQuadNotAffine = 28,  /* the fourth vertex doesn't fit the affine transform of the other three */
  WarnNoIntersection = 29, /* a region misses its image */
  WarnQuadOutside = 30,    /* nothing of the source lands in the destination */
  WarnOddSize = 35,        /* an odd size or offset was rounded down */
  WarnEvenWeight = 39,     /* an even weight counts as the next lower one */
  WarnVoiOutside = 40,     /* a region misses its volume */
  WarnNoAntialiasing = 46, /* this interpolation has none */
  WarnRoiClipped = 48,     /* a region or a queried size was cut to what the plan holds */
  WarnHintIgnored = 52,    /* the plan has no accurate way */
  ErrBadArg = -5,          /* an argument without a code of its own */
  ErrSize = -6,            /* a size isn't positive, or sizes contradict each other */
  ErrRange = -7,           /* a lower bound above its upper bound */
  ErrNullPointer = -8,
  ErrMemory = -9,      /* not in use */
  ErrDivByZero = -10,  /* a constant divisor is 0 */
  ErrOutOfRange = -11, /* an offset, angle or number of bits outside its range */
  ErrDataType = -12,
  ErrScaleRange = -13, /* the value range of a scaling is empty */
  ErrStep = -14,       /* a row step isn't positive; few functions notice one too small for its row */
  ErrFftOrder = -15,
  ErrFftFlag = -16,
  ErrPlanMismatch = -17, /* a plan that was never built, or built for other data */
  ErrThresholdOrder = -18,
  ErrZeroMoment = -20, /* a central moment of an image whose sum is 0 */
  ErrMirrorAxis = -21,
  ErrInterpolation = -22,
  ErrResizeFactor = -23,
  ErrMaskSize = -33,
  ErrAnchor = -34, /* the anchor lies outside its mask */
  ErrNegativeEps = -36,
  ErrStepTooSmall = -37, /* a step shorter than its row, where it isn't ErrStep */
  ErrChannel = -47,
  ErrAlphaType = -50,
  ErrDivisor = -51, /* the divisor of a filter is 0 */
  ErrNumChannels = -53,
  ErrSingularTransform = -56,
  ErrBadSrcRect = -57, /* a source region misses its image, or is one pixel wide or high */
  ErrBadQuad = -58,    /* a quadrangle isn't convex */
  ErrChannelOrder = -60,
  ErrLutLevels = -106,
  ErrHistogramLevels = -107,
  ErrMisalignedStep = -108, /* a step is no multiple of the element size */
  ErrNoiseLevel = -125,
  ErrQualityIndex = -210,
  ErrCenterWeight = -211,
  ErrDecimateFraction = -212,
  ErrRoundMode = -213,
  ErrBorder = -225,
  ErrOddOffset = -227,
  ErrAlgorithmType = -228,
  ErrDirection = -231,
  ErrSizeOverflow = -232, /* a plan or buffer would be larger than its size argument can say */
  ErrTransformKind = -233,
  ErrNotSupported = -9999
};

/* DataTypeCode: the element type, where a function takes it as an argument. */
enum {
  DataType8u = 1,
  DataType16u = 5,
  DataType16s = 7,
  DataType32u = 9,
  DataType32s = 11,
  DataType32f = 13,
  DataType64f = 19
};

/* ChannelCode: interleaved channels; AC4 leaves the fourth, alpha, untouched. */
enum { ChannelC1 = 1,
       ChannelC3 = 3,
       ChannelC4 = 4,
       ChannelAC4 = 9 };

/* BorderKind: how pixels beyond the region are made, plus flags for the sides whose neighbours stand in memory:
   BorderInMem, alone, for all of them. */
enum {
  BorderReplicate = 1,
  BorderMirror = 3, /* the edge pixel isn't repeated */
  BorderConst = 6,
  BorderTransparent = 7, /* destination pixels without a source stay as they are */
  BorderInMemTop = 0x10,
  BorderInMemBottom = 0x20,
  BorderInMemLeft = 0x40,
  BorderInMemRight = 0x80,
  BorderInMem = 0xF0
};

/* InterpolationKind */
enum {
  InterNearest = 1,
  InterLinear = 2,
  InterCubicLagrange = 4,
  InterCubicBSpline = 5,
  InterCubic = 6,
  InterCubicB05C03 = 7,
  InterSuper = 8,
  InterLanczos = 16,
  InterSmoothEdge = -0x7fffffff - 1 /* a flag, bit 31 */
};

/* ResizeFilterKind */
enum { FilterHann = 0,
       FilterLanczos = 1 };

/* RoundMode */
enum {
  RoundZero = 0,     /* toward zero */
  RoundNear = 1,     /* to nearest, ties to even */
  RoundHalfAway = 2, /* to nearest, ties away from zero */
  RoundAccurateFlag = 0x10
};

/* AlgorithmHint: any other value takes the fast path. */
enum { HintAccurate = 2 };

/* CompareOp: source against value. */
enum { CmpLess = 0,
       CmpLessEq = 1,
       CmpEq = 2,
       CmpGreaterEq = 3,
       CmpGreater = 4 };

/* NormKind */
enum { NormL1 = 2,
       NormL2 = 4 };

/* MaskSizeCode */
enum { Mask3x3 = 33,
       Mask5x5 = 55 };

/* AlgorithmType: an algorithm, a normalisation and an output shape, added up. */
enum {
  AlgAuto = 0,
  AlgDirect = 1,
  AlgFft = 2,
  CorrNormNone = 0,
  CorrNormScaled = 0x100,
  CorrNormZeroMean = 0x200,
  ShapeFull = 0,
  ShapeValid = 0x10000,
  ShapeSame = 0x20000
};

/* FftFlag: which direction divides by the number of elements. */
enum { FftDivFwdByN = 1,
       FftDivInvByN = 2,
       FftDivBySqrtN = 4,
       FftNoDiv = 8 };

/* MirrorAxis */
enum {
  AxisHorizontal = 0,  /* the order of the rows is reversed */
  AxisVertical = 1,    /* the order of the pixels in each row is reversed */
  AxisBoth = 2,        /* a turn by 180 degrees */
  AxisDiagonal = 3,    /* about the main diagonal */
  AxisAntiDiagonal = 4 /* about the other diagonal */
};

/* RampAxis */
enum { RampHorizontal = 0,
       RampVertical = 1,
       RampProduct = 2 };

/* AlphaType */
enum {
  AlphaOver = 0,
  AlphaIn = 1,
  AlphaOut = 2,
  AlphaATop = 3,
  AlphaXor = 4,
  AlphaPlus = 5,
  AlphaPremulFlag = 6 /* added: the inputs are premultiplied */
};

/* TransformKind */
enum { TransformAffine = 0,
       TransformPerspective = 1 };

/* WarpDirection: what the coefficients map. */
enum { WarpForward = 0,
       WarpBackward = 1 };

/* DecimateFraction */
enum {
  DecimateHalf = 0,
  DecimateThreeFifths = 1,
  DecimateTwoThirds = 2,
  DecimateSevenTenths = 3,
  DecimateThreeQuarters = 4
};

/* An image is a pointer to the first pixel of the region of interest, the step, which is the distance between two rows
   in bytes, not in pixels, and the size of the region in pixels. Where "Checks" lists steps, it mostly means that they
   are positive. Functions whose name ends in _L take 64-bit sizes and steps. */
typedef struct RoiSize {
  int32_t width, height;
} RoiSize;

typedef struct RoiSizeL {
  int64_t width, height;
} RoiSizeL;

typedef struct PixelPoint {
  int32_t x, y;
} PixelPoint;

typedef struct PixelPointL {
  int64_t x, y;
} PixelPointL;

typedef struct PixelRect {
  int32_t x, y, width, height;
} PixelRect;

typedef struct VolumeSize {
  int32_t width, height, depth;
} VolumeSize;

typedef struct VolumeCuboid {
  int32_t x, y, z, width, height, depth;
} VolumeCuboid;

typedef struct VoxelPoint {
  int32_t x, y, z;
} VoxelPoint;

/* How many columns and rows of the source a tile needs around its own. */
typedef struct ResizeBorderSize {
  int32_t left, top, right, bottom;
} ResizeBorderSize;

typedef struct Complex32s {
  int32_t re, im;
} Complex32s;

typedef struct Complex32f {
  float re, im;
} Complex32f;

typedef struct VersionRecord {
  int32_t major, minor, update, build;
  char targetCode[4];
  const char* name;
  const char* version;
  const char* buildDate;
} VersionRecord;

/* Records that live in memory of the caller, of the size that the family's GetSize function reports. */
typedef struct HistogramPlan HistogramPlan;
typedef struct MomentAccumulator MomentAccumulator;
typedef struct FftPlan FftPlan;
typedef struct DftPlan DftPlan;
typedef struct DctPlan DctPlan;
typedef struct WaveletPlan WaveletPlan;
typedef struct LutPlan LutPlan;
typedef struct FilterBorderPlan FilterBorderPlan;
typedef struct BilateralPlan BilateralPlan;
typedef struct ThresholdGaussPlan ThresholdGaussPlan;
typedef struct HogPlan HogPlan;
typedef struct DeconvFftPlan DeconvFftPlan;
typedef struct DeconvLrPlan DeconvLrPlan;
typedef struct ResizePlan ResizePlan;
typedef struct ResizeFilterPlan ResizeFilterPlan;
typedef struct ResizeYuv420Plan ResizeYuv420Plan;
typedef struct ResizeYuv422Plan ResizeYuv422Plan;
typedef struct WarpPlan WarpPlan;

#endif
