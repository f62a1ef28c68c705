#pragma once

// How much a surface and the picture behind it count when they are blended. Material files contain
// these numbers.
struct BlendFactor {
  enum : int { Zero = 0, One = 1, SourceAlpha = 5, OneMinusSourceAlpha = 10 };
};

// From here on materials are drawn from back to front.
constexpr int kFirstBlendingQueue = 2500;
