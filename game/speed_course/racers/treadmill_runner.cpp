/*
 * Peoples the treadmills of a course with figures that run in place. On start the manager draws a
 * number for each treadmill, reserves a slot per figure, creates the figure there and passes it
 * its turn through Init. From then on a figure looks after itself: OnUpdate waits for
 * _nextSkinTime and swaps the model under _renderer. The manager remembers treadmill and slot of
 * each figure, so that OnDestroy can give the slots back.
 */
#include "game/speed_course/racers/treadmill_runner.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/shell/device/device_policy.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Character_Treadmill, "Game.ZTL_Character_Treadmill", MonoCached);
REGISTER_TYPE(ZTL_Character_Treadmill_Manager, "Game.ZTL_Character_Treadmill_Manager", Component);

// ---- One figure

void ZTL_Character_Treadmill::Init(const Vec3& position, const Quat& rotation, int index,
                                   int total) {
  GetTransform().SetPositionAndRotation(position, rotation);
  // Spreads the first skins over INITIAL_SKIN_SPREAD, so that they don't all load in one frame.
  // Figure 3 of 6 waits 3 / 6 * 1.5 = 0.75 seconds; the casts keep 3 / 6 from becoming 0.
  const float wait =
      total < 2 ? 0 : static_cast<float>(index) / static_cast<float>(total) * INITIAL_SKIN_SPREAD;
  _nextSkinTime = Clock::Time() + static_cast<double>(wait);
}

void ZTL_Character_Treadmill::OnUpdate() {
  if (Clock::Time() < _nextSkinTime) return;
  const float interval = Random::Global().Range(SKIN_INTERVAL_MIN, SKIN_INTERVAL_MAX);
  // Set before the test below: a figure that may not change now waits a whole interval again
  // instead of asking in each frame.
  _nextSkinTime = Clock::Time() + static_cast<double>(interval);
  // The first skin comes in any case, or the slot would look empty; later ones need a selected
  // treadmill.
  if (_hasInitialSkin && !ZTL_Static::Now().SelectedTreadmill.Value()) return;
  _hasInitialSkin = true;
  LoadRandomSkin();
}

void ZTL_Character_Treadmill::LoadRandomSkin() {
  Shared<Character_Skin_Asset> skin = Factory_Character::GetRandomAllowed();
  // Leaves before the old figure is destroyed, so without a usable skin the present one stays.
  if (!skin || !skin->ReferencePrefab()) return;
  if (_skin) Destroy(Ref<SceneObject>(&_skin->Owner()));
  Ref<SceneObject> figure = ExtensionsGameObject::Create(skin->ReferencePrefab(), _renderer);
  figure->GetTransform().SetLocalPosition({0, 0, 0});
  figure->GetTransform().SetLocalRotation({1, 0, 0, 0});
  figure->GetTransform().SetLocalScale({1, 1, 1});
  // These figures cast no shadows: there are many, and a shadow draws each once more.
  for (const Ref<Renderer>& renderer : figure->GetAllInChildren<Renderer>(true))
    renderer->SetCastsShadow(false);
  _skin = figure->Get<Character_Skin>();
  // The new figure brings its own animator, so the running speed has to be set again after each
  // swap.
  if (_skin && _skin->Animator()) _skin->Animator()->SetFloat(HashDictionary::VelocityZ, 1);
}

// ---- All of a course

void ZTL_Character_Treadmill_Manager::Describe(Fields& fields) {
  fields("_fakeCharPrefab", _fakeCharPrefab);
  fields("_treadmills", _treadmills);
}

int ZTL_Character_Treadmill_Manager::Count(const ZTL_Treadmill& treadmill) {
  const int least = treadmill.IsVIP() ? 3 : 1;
  const int drawn = Random::Global().Range(least, least + 3);
  // Keeps one slot free: with 4 slots a VIP treadmill draws at least 3 and is cut to 3. The max
  // turns the -1 of a treadmill without slots into 0.
  return DevicePolicy::ScaleTreadmillCount(std::min(drawn, std::max(0, treadmill.SlotCount() - 1)));
}

void ZTL_Character_Treadmill_Manager::OnStart() {
  int total = 0;
  for (const Ref<ZTL_Treadmill>& treadmill : _treadmills)
    if (treadmill) total += Count(*treadmill);
  for (const Ref<ZTL_Treadmill>& treadmill : _treadmills)
    for (int left = treadmill ? Count(*treadmill) : 0; left > 0; --left)
      if (!SpawnOn(treadmill, total)) break;
}

bool ZTL_Character_Treadmill_Manager::SpawnOn(const Ref<ZTL_Treadmill>& treadmill, int total) {
  int slot = -1;
  // False ends the loop for this treadmill in OnStart; nothing has been created by then.
  if (!treadmill->TryReserveFakeSlot(slot)) return false;
  const Ref<Transform> place = treadmill->GetSlot(slot);
  auto runner = ExtensionsGameObject::Create(_fakeCharPrefab)->Get<ZTL_Character_Treadmill>();
  // The size before push_back serves as the index: 0 for the first figure, 1 for the second.
  runner->Init(place->Position(), place->Rotation(), static_cast<int>(_spawned.size()), total);
  _spawned.push_back({treadmill, slot});
  return true;
}

void ZTL_Character_Treadmill_Manager::OnDestroy() {
  // A treadmill may be gone before the manager, hence the test.
  for (const Spawned& spawned : _spawned)
    if (spawned.treadmill) spawned.treadmill->ReleaseFakeSlot(spawned.slot);
}

}  // namespace Game
