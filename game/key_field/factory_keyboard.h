#pragma once

#include <unordered_map>

#include "base/core/components/config_asset.h"
#include "game/key_field/zoomtile_key.h"
#include "game/key_field/zoomtile_key_asset.h"

namespace Game {

// The settings of all key fields.
class Factory_Keyboard : public Parlex::SerializedConfigAssetSingleton<Factory_Keyboard> {
 public:
  // Without the settings file these return defaults: fields are not built and make no sound.
  static Ref<ZTL_Key> KeyPrefab();
  static Shared<Mesh> KeyHighQualityMesh();
  static Shared<Material> KeyMaterial();
  static Shared<Shader> KeyFadeShader();
  static const std::vector<Shared<ZTL_Key_Asset>>& Keys();
  static bool PlayAudioOnPressDown();
  static int AudioMaxConcurrent();             // 0: any number
  static float GetAudioInterval(float speed);  // seconds between two clicks of a field

  static Shared<ZTL_Key_Asset> GetKey(ZTL_Key_Type type);
  static Shared<ZTL_Key_Asset> EquippedKey();

  void Describe(Fields& fields) override;

 protected:
  void OnInitialize() override;

 private:
  Ref<ZTL_Key> _keyPrefab;
  Shared<Mesh> _keyHighQualityMesh;
  Shared<Material> _keyMaterial;
  std::string _keyFadeShader;
  std::vector<Shared<ZTL_Key_Asset>> _keys;
  Shared<ZTL_Key_Asset> _keyDefault;
  bool _playAudioOnPressDown = true;
  float _audioEdgeThreshold = 0.03f;
  Vec2 _audioInterval{0.02f, 0.15f};
  Vec2 _audioIntervalSpeedMinMax{1, 30};
  int _audioMaxConcurrent = 3;
  std::unordered_map<ZTL_Key_Type, Shared<ZTL_Key_Asset>> _byType;
};

}  // namespace Game
