/*
 * Pays the player for touching a gem, then hides the gem until a delay has passed. The GUID ties
 * the gem to its saved first pickup. That pickup pays a random amount from the range, later ones
 * the fixed value.
 */
#include "game/economy/currency/collect_gem.h"

#include "base/ui/extensions/extensions_vector.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_audio.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/save/data_currency.h"

namespace Game {

REGISTER_TYPE(Collect, "Game.Collect", MonoCached);
REGISTER_TYPE(Collect_Gem, "Game.Collect_Gem", Collect)
    .Callable("GenerateGUID", &Collect_Gem::GenerateGUID);

void Collect_Gem::Describe(Fields& fields) {
  Collect::Describe(fields);
  fields("_GUID", _GUID);
  fields("_valueRange", _valueRange);
  fields("_value", _value);
  fields("_respawnTimeInSeconds", _respawnTimeInSeconds);
}

// A new GUID loses the link to a pickup saved under the old one.
void Collect_Gem::GenerateGUID(bool forceMode) {
  if (_GUID.empty() || forceMode) _GUID = NewGuid();
}

void Collect_Gem::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  int amount = _value;
  if (Data_Currency::IsGemWorldCollectedFirstTime(_GUID)) {
    amount = ExtensionsVector2::RandomIntWithin(_valueRange);
    Data_Currency::SetGemWorldCollected(_GUID);
  }
  Parlex::DataValue<double>& gems = Data_Currency::Gem();
  gems.SetValue(gems.Value() + amount);
  Parlex::Audio::AudioManager::Play(Factory_Audio::SfxGemCollected());
  Parlex::UINotificationText::Push(GameConstants::MsgReceiveGem(amount));

  Owner().SetActive(false);
  // Drops a delay left from an earlier pickup, so only one respawn is pending.
  _pTweenRespawn.Stop();
  // The delay has to run while the owner is inactive, because its callback switches the owner on
  // again.
  _pTweenRespawn = TweenHandle::Delay(this, _respawnTimeInSeconds, [this] { OnRespawn(); });
}

void Collect_Gem::OnRespawn() { Owner().SetActive(true); }

}  // namespace Game
