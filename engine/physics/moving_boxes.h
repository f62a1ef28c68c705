#pragma once

#include <vector>

#include "engine/core/maths.h"

// The boxes of all shapes that move. There are a few hundred, so that looking at each, four at a
// time, is quicker than keeping them sorted.
class MovingBoxes {
 public:
  void Set(size_t place, const Vec3& low, const Vec3& high) {
    if (place / 4 >= _groups.size()) _groups.resize(place / 4 + 1, kNowhere);
    Group& group = _groups[place / 4];
    for (int i = 0; i < 3; ++i) {
      group.low[i][place % 4] = low[i];
      group.high[i][place % 4] = high[i];
    }
  }
  void Clear(size_t place) { Set(place, Vec3(1e30f), Vec3(-1e30f)); }

  // Calls with the place of every box that overlaps this one.
  template <class Call>
  void Visit(const Vec3& from, const Vec3& to, Call&& call) const {
    Four least[3], most[3];
    for (int i = 0; i < 3; ++i) {
      least[i] = Four{} + from[i];
      most[i] = Four{} + to[i];
    }
    for (size_t place = 0; place < _groups.size(); ++place) {
      const Group& group = _groups[place];
      auto touches = (group.low[0] <= most[0]) & (group.high[0] >= least[0]) &
                     (group.low[1] <= most[1]) & (group.high[1] >= least[1]) &
                     (group.low[2] <= most[2]) & (group.high[2] >= least[2]);
      Two any = reinterpret_cast<Two>(touches);
      if ((any[0] | any[1]) == 0) continue;
      for (size_t i = 0; i < 4; ++i)
        if (touches[i]) call(place * 4 + i);
    }
  }

 private:
  using Four [[gnu::vector_size(16)]] = float;
  using Two [[gnu::vector_size(16)]] = long long;
  struct Group {
    Four low[3], high[3];
  };
  static constexpr Group kNowhere{
      {Four{1e30f, 1e30f, 1e30f, 1e30f}, Four{1e30f, 1e30f, 1e30f, 1e30f},
       Four{1e30f, 1e30f, 1e30f, 1e30f}},
      {Four{-1e30f, -1e30f, -1e30f, -1e30f}, Four{-1e30f, -1e30f, -1e30f, -1e30f},
       Four{-1e30f, -1e30f, -1e30f, -1e30f}}};
  std::vector<Group> _groups;
};
