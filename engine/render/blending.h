#pragma once

// What a surface and the picture behind it count when they are mixed; materials write these
// numbers.
struct BlendFactor {
  enum : int { Zero = 0, One = 1, SourceAlpha = 5, OneMinusSourceAlpha = 10 };
};

// From here on materials are drawn from back to front.
constexpr int kFirstBlendingQueue = 2500;
