/*
 * Holds the lists of skins and answers which skin belongs to an ID, which may be drawn at random
 * and which the player falls back to. OnInitialize builds the ID index that Get searches. A
 * minigame narrows the random choice through s_allowed, either by one type or by a pool of
 * several. Fallbacks go through Data_Character, which in turn calls back here for the first owned
 * skin.
 */
#include "game/character/skin/factory_character.h"

#include "base/core/audio/audio_manager.h"
#include "base/ui/extensions/extensions_list.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "game/presentation/config/factory_audio.h"
#include "game/shell/minigame/minigame_static.h"

namespace Game {

REGISTER_TYPE(Factory_Character, "Game.Factory_Character", Asset);

namespace {

// The pool, when it has anything in it, takes precedence over the type.
struct Allowed {
  Parlex::DataValue<Character_Skin_Type> type{Character_Skin_Type::All};
  Factory_Character::Skins pool;
};
RunStatic<Allowed> s_allowed;

Factory_Character::Skin AnyOf(const Factory_Character::Skins& skins) {
  // An empty list gives the default skin, which may itself be null.
  return skins.empty() ? Factory_Character::SkinDefault() : ExtensionsList::GetRandom(skins);
}

}  // namespace

void Factory_Character::Describe(Fields& fields) {
  fields("_skinDefault", _skinDefault);
  fields("_skinNormal", _skinNormal);
  fields("_skinParty", _skinParty);
  fields("_skinOddball", _skinOddball);
  fields("_skinTiny", _skinTiny);
  fields("_skinRobot", _skinRobot);
  fields("_skinVIP", _skinVIP);
  fields("_boosterJumpMultiple", _boosterJumpMultiple);
  fields("_scaleMin", _scaleMin);
  fields("_playerAttackRangeExtra", _playerAttackRangeExtra);
  fields("_playerAttackAngleExtra", _playerAttackAngleExtra);
  fields("_reviveDelay", _reviveDelay);
  fields("_reviveProtectDuration", _reviveProtectDuration);
  fields("_fxLevelUp", _fxLevelUp);
}

void Factory_Character::OnInitialize() {
  _byId.clear();
  // _skinTiny is not indexed, so Get does not find it through that field. When two lists hold the
  // same ID, the later list wins.
  for (const Skins* list : {&_skinNormal, &_skinOddball, &_skinParty, &_skinRobot, &_skinVIP})
    for (const Skin& skin : *list)
      if (skin) _byId[skin->ID()] = skin;
}

Factory_Character::Skin Factory_Character::Get(const std::string& id) {
  const auto& all = Loaded()._byId;
  auto found = all.find(id);
  return found == all.end() ? nullptr : found->second;
}
Factory_Character::Skin Factory_Character::GetEquipped() {
  return Get(Data_Character::Equipped().Value());
}

Factory_Character::Skins Factory_Character::OfType(Type type) const {
  switch (type) {
    case Type::Normal: return _skinNormal;
    case Type::Party: return _skinParty;
    case Type::Oddball: return _skinOddball;
    case Type::Tiny: return _skinTiny ? Skins{_skinTiny} : Skins{};
    case Type::Robot: return _skinRobot;
    case Type::VIP: return _skinVIP;
    case Type::All: break;
  }
  // All covers only the normal and oddball lists: 3 normal and 2 oddball skins give 5, the normal
  // ones first. UnlockAllSkin and GetRandomSkin work with this same selection.
  Skins all = _skinNormal;
  all.insert(all.end(), _skinOddball.begin(), _skinOddball.end());
  return all;
}

Factory_Character::Skins Factory_Character::GetSnakeRobots() {
  Skins snakes;
  // Case does not matter: a skin named "Red Snake" is found as well as "snake".
  for (const Skin& skin : Loaded()._skinRobot)
    if (skin && Utf8::ToLower(skin->SkinName()).find("snake") != std::string::npos)
      snakes.push_back(skin);
  return snakes;
}

bool Factory_Character::IsShieldReviveAllowed() {
  // A protection time of 0 switches shield revival off whatever the minigame says.
  return ReviveProtectDuration() > 0 && Minigame_Static::IsShieldReviveAllowed();
}

// ---- The minigame's choice

Parlex::DataValue<Character_Skin_Type>& Factory_Character::AllowedSkinType() {
  return s_allowed->type;
}

void Factory_Character::SetAllowedSkinTypes(const std::vector<Type>& types) {
  s_allowed->pool.clear();
  // A type listed twice puts its skins in twice, which raises their chance. The value of
  // AllowedSkinType stays as it was and counts again once the pool is empty.
  for (Type type : types)
    std::ranges::copy(Loaded().OfType(type), std::back_inserter(s_allowed->pool));
}

void Factory_Character::SetAllowedSkinType(Type type) {
  // An earlier pool would hide the new type from GetRandomAllowed.
  s_allowed->pool.clear();
  AllowedSkinType().SetValue(type);
  Skin worn = GetEquipped();
  // Only a change to Normal touches the player's outfit, and even then robots and VIP skins stay
  // on. A party skin, for example, gives way to the last normal one.
  if (type != Type::Normal || !worn || worn->Type() == Type::Normal ||
      worn->Type() == Type::Robot || worn->Type() == Type::VIP)
    return;
  if (Skin other = Data_Character::LastNormalSkin()) other->Equip();
}

Factory_Character::Skin Factory_Character::GetRandomAllowed() {
  return s_allowed->pool.empty() ? GetRandomSkin(AllowedSkinType().Value())
                                 : ExtensionsList::GetRandom(s_allowed->pool);
}

Factory_Character::Skin Factory_Character::GetRandomSkin(Type type) {
  // Other types draw from the normal and oddball lists here. To draw robots or VIP skins, use
  // SetAllowedSkinTypes, whose pool takes them straight from OfType.
  bool hasList = type == Type::Normal || type == Type::Party || type == Type::Oddball;
  return AnyOf(Loaded().OfType(hasList ? type : Type::All));
}

Factory_Character::Skin Factory_Character::GetFirstUnlockedSkin(Type type) {
  // These kinds are not offered as a fallback, even when owned.
  if (type == Type::Tiny || type == Type::Robot || type == Type::VIP) return {};
  for (const Skin& skin : Loaded().OfType(type))
    if (skin && skin->IsUnlocked()) return skin;
  return {};
}

void Factory_Character::BlockSkinVIP() {
  Skin worn = GetEquipped();
  if (worn && worn->Type() == Type::VIP) Data_Character::FallbackLastNormalSkin();
}

// ---- The player's wardrobe

void Factory_Character::UnlockAllSkin() {
  for (const Skin& skin : Loaded().OfType(Type::All))
    if (skin) skin->UnlockOnly();
  if (!SkinNormal().empty() && SkinNormal().back()) SkinNormal().back()->Equip();
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxItemPurchased());
}

// Only a skin that is on the list: equipping another one would end up here again.
void Factory_Character::FallbackSkin() {
  Skin skin = SkinDefault();
  // Equip also needs the default skin to be owned; otherwise the choice stays as it is.
  if (skin && Get(skin->ID())) skin->Equip();
}

// Called while the save data is set up. It writes the value directly instead of calling Equip, so
// no equip event is posted. A free normal skin counts as owned, so it can serve even a player who
// has unlocked nothing.
void Factory_Character::Bake() {
  Skin worn = GetEquipped();
  if (worn && worn->IsUnlocked()) return;
  if (Skin other = Data_Character::LastNormalSkin())
    Data_Character::Equipped().SetValue(other->ID());
}

}  // namespace Game
