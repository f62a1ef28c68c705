#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/render/particle_system.h"
#include "game/character/character_component.h"
#include "game/character/item/item_events.h"
#include "game/npc/ai_types.h"
#include "game/presentation/ui/ui_button_focus.h"
#include "game/towers/camo_tower/morph_platform.h"

namespace Game {

class AI;
class Character_Morph;

// Floats over the player's head while there is a colour to take on.
class MorphButtonObject : public UI_Button_Focus {
 public:
  void InjectCharacterMorphReference(const Ref<Character_Morph>& characterMorph);
  void Show();
  void Hide() { Unfocus(); }

 protected:
  void Button_OnClick() override;

 private:
  Ref<Character_Morph> _characterMorph;
};

// A character that changes its colour, and with it the platforms that carry it.
class Character_Morph : public Character_Component {
 public:
  MorphColor Color() const { return _color; }
  void ApplyMorph();  // takes the colour of the wall in front of it
  void ResetMorph();

  // ---- For bots, which go to a wall by themselves
  Vec3 TargetMorphPosition{0, 0, 0};
  AI_State AIStateBeforeMorph() const { return _aiStateBeforeMorph; }
  void RestFromMorph();  // it looks for no wall for a while

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OnFixedTick();
  void CheckPlatforms();
  void LookForWall();
  bool HasFallen();
  bool NeedsColor();
  void GoForColor();
  void Tint();
  void OnSkinEquip(const Event_Character_Skin_Equip*);
  void TellPlatforms();

  Ref<MorphButtonObject> _morphButton;
  Ref<ParticleSystem> _morphParticle;
  Shared<Parlex::Audio::AudioConfig> _morphSfx;
  float _morphPlatformCheckRadius = 2;
  LayerMask _platformLayer = LayerMask::Everything();
  float _morphWallCheckDistance = 2, _morphWallCheckOffsetY = 1.2f;
  float _morphWallCheckRadius = 10;  // of bots
  LayerMask _morphWallLayer = LayerMask::Everything();

  MorphColor _color = MorphColor::None;
  ::Color _triggerZoneColor = ::Color::White;
  Ref<MorphTriggerZone> _triggerZone;
  Ref<AI> _AI;  // none for the player
  AI_State _aiStateBeforeMorph = AI_State::Stop;
  double _nextMorphTime = 0;
};

}  // namespace Game
