#pragma once

#include "base/core/components/mono_singleton.h"

namespace Parlex {

// Turns its object to the camera after every frame, fully or only about some axes.
class Billboard : public MonoBase {
 public:
  enum class Direction { XYZ, Y, XY, YZ };

  void LookAt(const Transform& camera);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  Direction _direction = Direction::XYZ;
};
ENUM_NAMES_IN_CLASS(Billboard::Direction, XYZ, Y, XY, YZ)

class BillboardManager : public MonoSingleton<BillboardManager> {
 public:
  static void Register(const Ref<Billboard>& billboard);
  static void Unregister(const Ref<Billboard>& billboard);
  static Ref<Transform> CameraTrans();  // of the first main camera it found; may be none

  bool PersistAcrossScenes() const override { return true; }
  void OnLateUpdate() override;

 private:
  std::vector<Ref<Billboard>> _billboards;
};

}  // namespace Parlex
