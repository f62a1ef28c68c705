#pragma once

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Parlex::Core {

// Templates that the library itself shows. The game can put its own in their place.
class ParlexFactory : public ConfigAssetSingleton<ParlexFactory> {
 public:
  static Ref<SceneObject> UINotificationText();
  static Ref<SceneObject> PopupDebug();
  static void SetUINotificationTextOverride(const Ref<SceneObject>& replacement);
  static void SetPopupDebugOverride(const Ref<SceneObject>& replacement);

  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _UINotificationText;
  Ref<SceneObject> _popupDebug;
};

}  // namespace Parlex::Core
