/*
 * Runs the start countdown as a coroutine that changes the text and restarts an animation once a
 * second, then hides its object. The sound follows the volume setting for as long as the component
 * lives.
 */
#include "game/presentation/ui/announcement_coundown.h"

#include "base/core/data/data_settings.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Announcement_Coundown, "Game.Announcement_Coundown", Component)
    .Callable("Countdown", &Announcement_Coundown::Start);

void Announcement_Coundown::Describe(Fields& fields) {
  fields("_animCountdown", _animCountdown);
  fields("_animEnd", _animEnd);
  fields("_txtCountdown", _txtCountdown);
  fields("_audio", _audio);
}

void Announcement_Coundown::OnCreate() {
  auto& volume = Parlex::Settings::DataSettings::SoundVolume();
  volume.OnValueChanged.Add(this, &Announcement_Coundown::OnSoundVolume);
  // The event reports later changes, so the current value is applied here.
  OnSoundVolume(volume.Value());
}

void Announcement_Coundown::OnSoundVolume(const float& volume) {
  if (_audio) _audio->SetVolume(volume);
}

Task<> Announcement_Coundown::Countdown() {
  Owner().SetActive(true);
  _animCountdown->sequence().Complete();
  if (_audio) _audio->Play();
  // Three digits and the end text take a second each, so the object hides after about 4 s.
  for (int i = 3; i > 0; --i) {
    _txtCountdown->SetContent(std::to_string(i));
    _animCountdown->sequence().Restart();
    co_await WaitSeconds(1);
  }
  _txtCountdown->SetContent(Factory_Localize::Get("GO!"));
  _animEnd->sequence().Restart();
  co_await WaitSeconds(1);
  Owner().SetActive(false);
}

}  // namespace Game
