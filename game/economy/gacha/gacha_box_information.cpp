/*
 * Reveals the drawn item: an event brings it, an optional delay passes, then the panel fades in
 * while the name and title slide down from above the screen and the two buttons pop up. Either
 * button hides the panel and posts the event that ends the opening, which the popup and the stand
 * wait for. The tweens run on unscaled time, so a paused or slowed game doesn't hold them up.
 */
#include "game/economy/gacha/gacha_box_information.h"

#include "base/ui/popup/back_key.h"
#include "engine/core/type_registry.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "game/character/character_events.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Gacha_Box_UI_Information, "Game.Gacha_Box_UI_Information", Parlex::MonoBase);

using Parlex::StaticBus;

void Gacha_Box_UI_Information::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_canvasGroup", _canvasGroup);
  fields("_txtTitle", _txtTitle);
  fields("_txtName", _txtName);
  fields("_btnEquip", _btnEquip);
  fields("_btnNoThank", _btnNoThank);
}

void Gacha_Box_UI_Information::OnCreate() {
  MonoSingleton::OnCreate();
  if (!_root) _root = &Owner();
  if (!_canvasGroup) _canvasGroup = _root->Get<CanvasGroup>();
  _btnEquip->clicked.Add(this, &Gacha_Box_UI_Information::OnEquipClick);
  _btnNoThank->clicked.Add(this, &Gacha_Box_UI_Information::OnNoThankClick);
  StaticBus<Event_Gacha_Box_Information>::Subscribe(this, &Gacha_Box_UI_Information::OnInformation);
}

// Still true during the fade-out, since the root is switched off when that ends.
bool Gacha_Box_UI_Information::IsShowing() {
  return HasInstance() && Instance()->_root && Instance()->_root->ActiveSelf();
}

void Gacha_Box_UI_Information::OnInformation(const Event_Gacha_Box_Information* event) {
  if (!event->config) return;
  // A reveal that is still waiting is dropped, so the latest event wins.
  _tweenDelay.Kill();
  if (event->delay <= 0) return Init(event->config, event->isDuplicate, event->duration);
  auto show = [this, item = event->config, isDuplicate = event->isDuplicate,
               duration = event->duration] { Init(item, isDuplicate, duration); };
  _tweenDelay = Tween::Call(this, event->delay, show).SetUnscaled();
}

void Gacha_Box_UI_Information::Init(const Shared<Item_Asset>& item, bool isDuplicate,
                                    float showDuration) {
  _config = item;
  Show(showDuration);
  _txtTitle->SetContent(isDuplicate ? "Duplicate" : "New Item");
  _txtName->SetContent(Factory_Localize::Get(item->ID()));
  PlayIntro();
}

// ---- Coming and going

void Gacha_Box_UI_Information::PlayIntro() {
  constexpr float kSlide = 0.5f, kPop = 0.28f;
  RectTransform &title = *_txtTitle->GetRect(), &name = *_txtName->GetRect();
  // The places are kept from the first run, because the next lines move both texts; reading them
  // again later could catch a text halfway through its slide.
  if (!_titlePlace) _titlePlace = title.AnchoredPosition();
  if (!_namePlace) _namePlace = name.AnchoredPosition();
  title.SetAnchoredPosition(PlaceAboveScreen(title));
  name.SetAnchoredPosition(PlaceAboveScreen(name));
  Transform &equip = _btnEquip->GetTransform(), &noThank = _btnNoThank->GetTransform();
  equip.SetLocalScale(Vec3(0));
  noThank.SetLocalScale(Vec3(0));

  _introSequence.Kill();
  _introSequence = Sequence::Make(this);
  _introSequence.SetUnscaled();
  _introSequence.Append(Tween::AnchoredMove(name, *_namePlace, kSlide).SetEase(Ease::OutBack));
  _introSequence.Insert(0.06f,
                        Tween::AnchoredMove(title, *_titlePlace, kSlide).SetEase(Ease::OutBack));
  _introSequence.AppendInterval(0.1f);
  _introSequence.Append(Tween::Scale(equip, 1, kPop).SetEase(Ease::OutBack));
  _introSequence.AppendInterval(0.08f);
  _introSequence.Append(Tween::Scale(noThank, 1, kPop).SetEase(Ease::OutBack));
}

// Converts the top edge of the canvas into the parent's space and lifts the rect past it by half
// its height plus 24. With the edge at 500, the rect at 100 and a height of 60, it moves up 400 +
// 30 + 24 = 454. Without a canvas or a parent it moves up a flat 300.
Vec2 Gacha_Box_UI_Information::PlaceAboveScreen(const RectTransform& rect) const {
  Vec2 place = rect.AnchoredPosition();
  Ref<Canvas> canvas = GetInParents<Canvas>(true);
  if (!canvas || !rect.Parent()) return place + Vec2{0, 300};
  const RectTransform& screen = *canvas->GetRect();
  Vec3 top = screen.PointToWorld({0, screen.LocalRect().Max().y, 0});
  float above = rect.Parent()->PointToLocal(top).y - rect.LocalPosition().y;
  return place + Vec2{0, above + rect.LocalRect().height / 2 + 24};
}

void Gacha_Box_UI_Information::Show(float duration) {
  _visibilityTween.Kill();
  _root->SetActive(true);
  // The key obeys the same condition as the button, so it does nothing while the button can't be
  // clicked.
  Parlex::BackKey::Take(*this, [this] {
    if (_btnNoThank->CanBeClicked()) OnNoThankClick();
  });
  if (!_canvasGroup) return;
  auto setTakesHits = [group = _canvasGroup](bool on) {
    group->SetInteractable(on);
    group->SetTakesHits(on);
  };
  _canvasGroup->SetAlpha(0);
  // Clicks are held off until the fade has finished, so the player can't choose on a half-visible
  // panel.
  setTakesHits(false);
  _visibilityTween = Tween::Fade(_canvasGroup, 1, std::max(duration, 0.0f))
                         .SetUnscaled()
                         .OnComplete([setTakesHits] { setTakesHits(true); });
}

void Gacha_Box_UI_Information::Hide(float duration) {
  Parlex::BackKey::Leave(*this);
  // The fade-in must stop here: its completion would make the buttons clickable again.
  _visibilityTween.Kill();
  if (!_canvasGroup) return _root->SetActive(false);
  _canvasGroup->SetInteractable(false);
  _canvasGroup->SetTakesHits(false);
  _visibilityTween =
      Tween::Fade(_canvasGroup, 0, std::max(duration, 0.0f)).SetUnscaled().OnComplete([this] {
        _root->SetActive(false);
      });
}

// ---- The choice

void Gacha_Box_UI_Information::OnEquipClick() {
  _config->UnlockAndEquip();
  OnNoThankClick();
}

void Gacha_Box_UI_Information::OnNoThankClick() {
  Hide(0.1f);
  // Posted at once, without waiting for the 0.1 s fade, so the stand and the popup come back while
  // the panel is still fading.
  StaticBus<Event_Gacha_Box_Open_End>::Post();
}

}  // namespace Game
