#pragma once

#include "engine/core/random.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

// Looks checkpoints up: by their order, around the player or near a point.
template <class T>
class Checkpoint_List {
 public:
  explicit Checkpoint_List(const std::vector<Ref<T>>& checkpoints) : _all(checkpoints) {}

  Ref<T> At(int index, GetMode mode) const {
    int count = static_cast<int>(_all.size());
    if (count == 0) return {};
    index =
        mode == GetMode::Loop ? (index % count + count) % count : std::clamp(index, 0, count - 1);
    return _all[static_cast<size_t>(index)];
  }
  Ref<T> FromPlayer(int further, GetMode mode) const {
    return At(Data_Checkpoint::Get().Value() + further, mode);
  }
  // A random one around the player. The choice is as wide at the start of the list.
  Ref<T> AroundPlayer(int range) const {
    int first = std::max(Checkpoint_Static::PlayersIndex() - range, 0);
    return At(Random::Global().Range(first, first + 2 * range + 1), GetMode::Loop);
  }
  // Prefers the same floor: the height counts before the distance.
  Ref<T> Nearest(const Vec3& point) const {
    constexpr float kSameHeight = 1e-4f;
    Ref<T> best;
    float leastHeight = 0, leastWay = 0;
    for (const Ref<T>& checkpoint : _all) {
      if (!checkpoint) continue;
      Vec3 way = checkpoint->Place().Position() - point;
      float height = std::abs(way.y), squared = SquaredLength(way);
      if (!best || height + kSameHeight < leastHeight) {
        best = checkpoint;
        leastHeight = height;
        leastWay = squared;
      } else if (std::abs(height - leastHeight) <= kSameHeight && squared < leastWay) {
        best = checkpoint;
        leastWay = squared;
      }
    }
    return best;
  }

 private:
  const std::vector<Ref<T>>& _all;
};

}  // namespace Game
