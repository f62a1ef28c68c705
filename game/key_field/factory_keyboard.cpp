#include "game/key_field/factory_keyboard.h"

#include "engine/core/type_registry.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

REGISTER_TYPE(Factory_Keyboard, "Game.Factory_Keyboard", Asset);

void Factory_Keyboard::Describe(Fields& fields) {
  fields("_keyPrefab", _keyPrefab);
  fields("_keyHighQualityMesh", _keyHighQualityMesh);
  fields("_keyMaterial", _keyMaterial);
  fields("_keyFadeShader", _keyFadeShader);
  fields("_keys", _keys);
  fields("_keyDefault", _keyDefault);
  fields("_playAudioOnPressDown", _playAudioOnPressDown);
  fields("_audioEdgeThreshold", _audioEdgeThreshold);
  fields("_audioInterval", _audioInterval);
  fields("_audioIntervalSpeedMinMax", _audioIntervalSpeedMinMax);
  fields("_audioMaxConcurrent", _audioMaxConcurrent);
}

void Factory_Keyboard::OnInitialize() {
  _byType.clear();
  for (const Shared<ZTL_Key_Asset>& key : _keys)
    if (key) _byType.try_emplace(key->Type(), key);
}

Ref<ZTL_Key> Factory_Keyboard::KeyPrefab() { return Loaded()._keyPrefab; }
Shared<Mesh> Factory_Keyboard::KeyHighQualityMesh() { return Loaded()._keyHighQualityMesh; }
Shared<Material> Factory_Keyboard::KeyMaterial() { return Loaded()._keyMaterial; }
Shared<Shader> Factory_Keyboard::KeyFadeShader() {
  const std::string& name = Loaded()._keyFadeShader;
  return name.empty() ? Shared<Shader>() : Shader::Find(name);
}
const std::vector<Shared<ZTL_Key_Asset>>& Factory_Keyboard::Keys() { return Loaded()._keys; }
bool Factory_Keyboard::PlayAudioOnPressDown() { return Loaded()._playAudioOnPressDown; }
int Factory_Keyboard::AudioMaxConcurrent() { return std::max(0, Loaded()._audioMaxConcurrent); }

float Factory_Keyboard::GetAudioInterval(float speed) {
  const Vec2 &range = Loaded()._audioIntervalSpeedMinMax, &interval = Loaded()._audioInterval;
  float share = range.x == range.y ? 0 : Clamp01((speed - range.x) / (range.y - range.x));
  return std::max(0.0f, interval.x + (interval.y - interval.x) * share);
}

Shared<ZTL_Key_Asset> Factory_Keyboard::GetKey(ZTL_Key_Type type) {
  const Factory_Keyboard& settings = Loaded();
  auto found = settings._byType.find(type);
  return found != settings._byType.end() ? found->second : settings._keyDefault;
}

Shared<ZTL_Key_Asset> Factory_Keyboard::EquippedKey() {
  return GetKey(Data_Zoomtile::KeyEquipped().Value());
}

}  // namespace Game
