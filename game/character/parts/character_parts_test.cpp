/*
 * Plays short scenes of a running game and checks what becomes of a character's parts: its figure,
 * ragdoll, items, effects, texts and falls. Each test builds a course, which loads a scene and
 * lets it run for a while, then acts on the runner or an NPC and lets game time pass before it
 * looks. The order of the statements is therefore the timeline of the game, and a wait moved or
 * shortened changes what is tested. Keys stay pressed until they are released, so a single press
 * often steers the whole rest of a test.
 */
#include "engine/core/clock.h"
#include "game/character/attack/character_attack.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character_extensions.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_events.h"
#include "game/character/item/item_static.h"
#include "game/character/item/item_throw_linear.h"
#include "game/character/parts/character_animator.h"
#include "game/character/parts/character_effect.h"
#include "game/character/parts/character_item.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/parts/character_ui.h"
#include "game/character/parts/factory_effect.h"
#include "game/character/parts/hash_dictionary.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/character_skin_switcher.h"
#include "game/character/skin/factory_character.h"
#include "game/npc/ai.h"
#include "game/presentation/config/factory_material.h"
#include "game/shell/save/data_checkpoint.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/testing/road.h"

namespace Game {
namespace {

struct PartsCourse : Road {
  PartsCourse() : Road("scenes/World1.scene.json") { Seconds(2); }
  // Asks the renderer each time, so after LoadSkin it gives the new figure; a Ref kept from an
  // earlier call does not follow.
  static Ref<Character_Skin> Figure() { return Runner()->Renderer()->Skin(); }
  // The models of an item on the figure, whether they are shown or not.
  static std::vector<Ref<Item>> Carried(Item_Type type) {
    std::vector<Ref<Item>> models = Figure()->Owner().GetAllInChildren<Item>(true);
    std::erase_if(models, [&](const Ref<Item>& model) { return model->Type() != type; });
    return models;
  }
};

// Where one may strike, and where steps are heard.
struct PartsTower : Road {
  PartsTower() : Road("scenes/SnakeTower.scene.json") { Seconds(13); }  // after the first flight
};

TEST(CharacterDeadTest, TheFigureFliesApartAndComesBackWhole) {
  PartsCourse game;
  // Taken before the kill, because the figure itself is switched off by it while its parent stays
  // and receives the flying pieces as a second child.
  Transform& root = *PartsCourse::Figure()->GetTransform().Parent();
  game.Keep("alive");
  Road::Runner()->Kill(Killer_Type::Other);
  game.Seconds(0.15);
  game.Keep("dead_1");
  game.Seconds(0.35);
  game.Keep("dead_2");
  EXPECT_FALSE(PartsCourse::Figure()->Owner().ActiveSelf());
  ASSERT_EQ(root.ChildCount(), 2);
  float widest = 0;
  for (const auto& part : root.Child(1).Owner().GetInChildren<Character_Ragdoll>()->GetParts())
    widest = std::max(widest, glm::distance(part.transform->Position(), root.Position()));
  EXPECT_GT(widest, 1);
  // The upper bound catches pieces that the explosion throws out of sight.
  EXPECT_LT(widest, 20);

  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 4));
  // Leaves the pieces two frames to disappear after the revival, before the children are counted.
  game.Frames(2);
  EXPECT_TRUE(PartsCourse::Figure()->Owner().ActiveSelf());
  EXPECT_EQ(root.ChildCount(), 1);
}

TEST(CharacterRagdollTest, FallsAndGetsUpInItsOldPose) {
  PartsCourse game;
  Ref<Transform> head = PartsCourse::Figure()->Renderer()->FindPart("Head");
  // The height before the fall is the measure for both checks: at least 0.3 lower while lying, and
  // within 0.15 of it once the runner stands again.
  float standing = head->Position().y;
  Road::Runner()->OnHit();
  PartsCourse::Figure()->ActiveRagdollWithForce({3, 2, 0}, Road::RunnersPlace());
  game.Seconds(0.8);
  game.Keep("ragdoll");
  EXPECT_EQ(Road::Runner()->State(), Character_State::Ragdoll);
  EXPECT_LT(head->Position().y, standing - 0.3f);
  // Without a push of the stick the runner would stay down, as no checkpoint has been reached
  // here.
  InputScript::Press(KeyCode::W);
  EXPECT_TRUE(game.Until([] { return Road::Runner()->State() == Character_State::Alive; }, 8));
  InputScript::Release(KeyCode::W);
  game.Seconds(1);
  EXPECT_NEAR(head->Position().y, standing, 0.15f);
}

TEST(CharacterDeadTest, ANewFigureStaysHiddenUntilTheRevival) {
  PartsCourse game;
  Road::Runner()->Kill(Killer_Type::Other);
  game.Seconds(0.2);
  Road::Runner()->Renderer()->LoadSkin(Factory_Character::SkinVIP().front());
  // Figure() already returns the new skin here, so this shows that loading one during death
  // doesn't bring the dead runner into view.
  EXPECT_FALSE(PartsCourse::Figure()->Owner().ActiveSelf());
  ASSERT_TRUE(game.Until([] { return !Road::Runner()->IsDead(); }, 4));
  EXPECT_TRUE(PartsCourse::Figure()->Owner().ActiveSelf());
}

// A sword when it hits, and a barrel when the shot leaves.
TEST(CharacterAnimatorTest, BlowsAndShotsGoForwards) {
  PartsTower game;
  // Gives the cosine between the item's axis and the runner's forward direction: 1 is straight
  // ahead, 0.8 about 37 degrees off and 0.95 about 18. The axis is turned by the rotation of the
  // item's first child, which holds the model's own tilt.
  const auto pointsAhead = [&game](const char* item, const Vec3& axis, double seconds) {
    Factory_Item::Get(item)->UnlockAndEquipThisMinigame();
    game.Seconds(0.2);
    Road::Runner()->Animator()->PlayAttack();
    game.Seconds(seconds);
    const Ref<Item> held = Character_Extensions::ItemActivator(Road::Runner())->Equipped();
    const Vec3 pointed = held->GetTransform().Child(0).Rotation() * axis;
    return glm::dot(pointed, Road::Runner()->GetTransform().Forward());
  };
  EXPECT_GT(pointsAhead("Ice Sword", kUp, 0.35), 0.8f);
  EXPECT_GT(pointsAhead("Blaster", kForward, 0.1), 0.95f);
}

TEST(CharacterSfxTest, StepsAreSilentWhileTheGameStandsStill) {
  PartsTower game;
  Ref<AudioSource> steps;
  // Searches the sources by the name of their clip, disabled ones too, as nobody is walking yet.
  for (const Ref<AudioSource>& each : Scenes::FindAll<AudioSource>(true))
    if (each->Clip() && each->Clip()->Name() == "steps") steps = each;
  ASSERT_TRUE(steps);
  InputScript::Press(KeyCode::W);
  game.Seconds(0.5);
  EXPECT_TRUE(steps->IsEnabled());
  Clock::SetTimeScale(0);
  // Frames still run at a time scale of 0, and W is still pressed, so only the halted clock can
  // have silenced the steps.
  game.Frames(2);
  EXPECT_FALSE(steps->IsEnabled());
}

TEST(CharacterRendererTest, ANewFigureDoesWhatItsCharacterDoes) {
  PartsCourse game;
  const auto change = [](const Shared<Character_Skin_Asset>& skin) {
    Road::Runner()->Renderer()->LoadSkin(skin);
  };
  const auto pace = [] {
    return PartsCourse::Figure()->Animator()->GetFloat(HashDictionary::SpeedMultiplier);
  };
  // A high level makes the runner fast, which sets the pace well apart from that of a figure fresh
  // from loading.
  Data_Zoomtile::Level().SetValue(60);
  InputScript::Press(KeyCode::W);
  game.Seconds(0.2);
  InputScript::Press(KeyCode::Space);
  game.Seconds(0.2);
  const float before = pace();
  EXPECT_GT(before, 5);
  change(Factory_Character::SkinVIP().front());
  game.Frames(2);
  // Compared exactly, because the new animator should be given the same value and not work its way
  // up to it.
  EXPECT_EQ(pace(), before);
  EXPECT_EQ(PartsCourse::Figure()->Animator()->CurrentState(), "Jump");

  // The effect begins on the old figure, and the new one has to wear the freeze material without a
  // second AddEffect.
  Road::Runner()->Effect()->AddEffect(Effect_Type::Freeze);
  change(Factory_Character::SkinNormal().front());
  EXPECT_EQ(PartsCourse::Figure()->Renderer()->SharedMaterials().front(),
            Factory_Material::MaterialFreeze());

  // Loading has to work on an inactive character as well: the hand must exist at once, with no
  // frame in between.
  Road::Runner()->Owner().SetActive(false);
  change(Factory_Character::SkinVIP().front());
  EXPECT_TRUE(PartsCourse::Figure()->Renderer()->FindPart("HandR")) << "it can hold things";
}

TEST(CharacterRagdollTest, AFallenPlayerGetsUpBeforeChangingItsFigure) {
  PartsCourse game;
  const float ground = Road::RunnersPlace().y;
  Road::Runner()->OnHit();
  PartsCourse::Figure()->ActiveRagdollWithForce({3, 2, 0}, Road::RunnersPlace());
  // Long enough for the fall to come to rest, so that what the hand does afterwards isn't part of
  // the fall.
  game.Seconds(2.5);
  const Ref<Transform> hand = PartsCourse::Figure()->Renderer()->FindPart("HandR");
  const Vec3 pointed = hand->Up();
  game.Seconds(0.5);
  // Compares the hand with itself half a second earlier; a cosine above 0.95 allows it to turn by
  // about 18 degrees.
  EXPECT_GT(glm::dot(hand->Up(), pointed), 0.95f) << "it waves what it holds";
  ASSERT_EQ(Road::Runner()->State(), Character_State::Ragdoll) << "it waits for the stick";
  // The old figure is lying as a ragdoll when it is replaced, so the runner has to leave that
  // state without any push of the stick.
  Road::Runner()->Renderer()->LoadSkin(Factory_Character::SkinVIP().front());
  float highest = ground;
  // The condition never holds, so Until runs its full time and serves as a sampler: it notes the
  // greatest height on the way. A check at the end alone would miss a runner that was flung up and
  // had landed again.
  EXPECT_FALSE(game.Until(
      [&] {
        highest = std::max(highest, Road::RunnersPlace().y);
        return false;
      },
      2));
  EXPECT_LT(highest, ground + 1);
  EXPECT_EQ(Road::Runner()->State(), Character_State::Alive);
}

TEST(CharacterRagdollTest, AnNpcThatDiesLyingComesBackWithItsFigure) {
  PartsCourse game;
  Ref<Character> racer;
  // Takes the last match; immortal characters are left out because this test needs one that can
  // die.
  for (const Ref<Character>& each : Scenes::FindAll<Character>())
    if (!each->IsPlayer() && !each->IsImmortal()) racer = each;
  ASSERT_TRUE(racer);
  const Ref<Character_Skin>& figure = racer->Renderer()->Skin();
  racer->OnHit();
  figure->ActiveRagdollWithForce({3, 2, 0}, racer->GetTransform().Position());
  game.Seconds(0.5);
  // Killed while still lying, so the revival has to end the ragdoll too, and not only the death.
  racer->Kill(Killer_Type::Other);
  ASSERT_TRUE(game.Until([&] { return !racer->IsDead(); }, 4));
  game.Seconds(0.5);
  EXPECT_FALSE(figure->IsRagdollActive());
  // A ragdoll can slide away from its character, so the figure must also be back at the
  // character's place, not just upright.
  EXPECT_LT(glm::distance(figure->GetTransform().Position(), racer->GetTransform().Position()), 1);
}

// After the first checkpoint it doesn't wait for the stick.
TEST(CharacterRagdollTest, GetsUpByItselfAfterTheFirstCheckpoint) {
  PartsCourse game;
  Data_Checkpoint::Get().SetValue(1);
  Road::Runner()->OnHit();
  PartsCourse::Figure()->ActiveRagdollWithForce({3, 2, 0}, Road::RunnersPlace());
  // No key is pressed in this test, so the runner can only have got up by itself.
  EXPECT_TRUE(game.Until([] { return Road::Runner()->State() == Character_State::Alive; }, 3));
}

// Not even a cape, which would hide the NPC.
TEST(CharacterItemTest, UnarmedNpcsTakeNoItem) {
  PartsCourse game;
  // Counts over all rounds and NPCs, so one item held in one round is enough to fail. Characters
  // without an item part count as unarmed.
  int armed = 0;
  for (int draw = 0; draw < 20; ++draw) {
    Item_Static::IsItemAvailable().SetValue(true);
    for (const Ref<Character>& each : Scenes::FindAll<Character>())
      armed += !each->IsPlayer() && each->Item() && each->Item()->Held();
  }
  EXPECT_EQ(armed, 0);
}

TEST(CharacterItemTest, ASuitStaysOnWhenALentItemIsTakenBack) {
  PartsCourse game;
  const Shared<Item_Asset> spring = Factory_Item::Get(Item_Type::CoilSpring);
  // The two items are lent on different terms: the spring only until the next death, the shoes for
  // longer. The kill must therefore take back just one of them, and the suit, which belongs to
  // neither, has to stay.
  spring->UnlockByStandShop(Unlock_Type::FreePerLives);
  spring->UnlockAndEquipThisMinigame();
  Factory_Item::Get(Item_Type::Shoes)->UnlockThisMinigame();
  const Shared<Character_Skin_Asset> suit = Factory_Character::SkinOddball().front();
  suit->UnlockAndEquip();
  ASSERT_TRUE(suit->IsEquipped());
  Road::Runner()->Kill(Killer_Type::Other);
  // Looked at right after the kill with no time passing, so the loan has to end within the kill
  // itself.
  EXPECT_FALSE(spring->IsUnlocked());
  EXPECT_TRUE(Factory_Item::Get(Item_Type::Shoes)->IsUnlocked()) << "lent for longer";
  EXPECT_TRUE(suit->IsEquipped());
}

TEST(CharacterItemTest, TheRoundShieldShowsItsPaintedSide) {
  PartsCourse game;
  // The painted side of the model faces its negative right axis.
  const auto painted = [](const Component& shield) {
    return -shield.GetInChildren<MeshRenderer>(true)->GetTransform().Right();
  };
  const Ref<Item> held = PartsCourse::Carried(Item_Type::RoundShield).front();
  // Carried in the hand, the paint looks outwards, to the runner's right.
  EXPECT_GT(glm::dot(painted(*held), Road::Runner()->GetTransform().Right()), 0.8f);
  const auto thrown = Parlex::PoolPrefabGlobal::Get(held->Get<Item_Throw_Linear>()->Pool())
                          ->Get<Item_Throw_Linear>();
  thrown->Init(Road::Runner(), nullptr, 0);
  // In flight the shield lies flat with the paint upwards: its y is 1 when exactly level.
  EXPECT_GT(painted(*thrown).y, 0.9f);
}

// Checks that the shoe models are big enough to cover the feet: every vertex of the foot has to
// lie within the bounds of the shoe on it.
TEST(CharacterItemTest, QuickShoesHideTheFiguresOwn) {
  PartsCourse game;
  const Mesh& body = *PartsCourse::Figure()->Renderer()->GetMesh();
  for (const Ref<Item>& shoe : PartsCourse::Carried(Item_Type::Shoes)) {
    const Transform& foot = *shoe->GetTransform().Parent();
    const int part = body.FindPart(foot.Owner().Name());
    ASSERT_GE(part, 0);
    const Ref<MeshRenderer> model = shoe->GetInChildren<MeshRenderer>(true);
    // Read from right to left: from the rest pose into the space of the foot, from there into the
    // world, and from the world into the space of the shoe model, where its local bounds apply.
    const Mat4 toModel =
        model->GetTransform().InverseWorldMatrix() * foot.WorldMatrix() * body.FromRest(part);
    for (size_t i = 0; i < body.Positions().size(); ++i) {
      if (body.PartOfVertex()[i] != part) continue;
      ASSERT_TRUE(model->LocalBounds().Contains(toModel * Vec4(body.Positions()[i], 1)));
    }
  }
}

TEST(FactoryCharacterTest, WithoutASpecialSkinThePlayerWearsTheLastNormalOne) {
  PartsCourse game;
  const Shared<Character_Skin_Asset> own = Factory_Character::SkinNormal().back();
  // Equipped before the special skin, so that there is a normal one to fall back to once the
  // special ones are blocked.
  own->UnlockAndEquip();
  const std::string special = Factory_Character::SkinVIP().front()->ID();
  Factory_Character::Get(special)->UnlockAndEquip();
  EXPECT_EQ(GameStatic::Player()->SkinAsset()->ID(), special);
  Factory_Character::BlockSkinVIP();
  EXPECT_TRUE(own->IsEquipped());
}

TEST(CharacterItemTest, ACarpetFlightLeavesNothingChanged) {
  PartsCourse game;
  const Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  const Ref<Motor>& motor = Road::Runner()->Motor();
  // The radius and the camera distance are noted before the first flight and compared exactly
  // after each one, so even a small remainder would show.
  const float radius = motor->CapsuleRadius();
  const auto isCarpetOut = [] {
    return std::ranges::count(Scenes::Active()->Roots(), "Carpet", &SceneObject::Name) > 0;
  };
  const auto press = [&game] { game.Tap("Player/Controls/Root/Carpet", 0.5); };
  const Ref<CameraThirdPerson> camera = CameraManager::CameraThirdPerson();
  camera->SetUserZoom(1.2f);
  // Read after the zoom is set, so a landing that forgot the user's zoom would fail as well.
  const float distance = camera->FreeLook()->Orbit(1).radius;
  carpet->UnlockAndEquipThisMinigame();
  // At some of these the motor sees first that the fuel is gone.
  for (double frame : {0.037, 0.039, 0.041, 0.043, 0.045}) {
    press();
    game.Seconds(1);
    EXPECT_GT(motor->CapsuleRadius(), 1);
    EXPECT_TRUE(isCarpetOut());
    // 200 frames last from 7.4 seconds at 0.037 to 9 seconds at 0.045, enough to use up the fuel
    // at each frame length.
    game.Frames(200, frame);
    EXPECT_FALSE(carpet->IsActived());
    EXPECT_EQ(motor->CapsuleRadius(), radius);
    EXPECT_EQ(camera->FreeLook()->Orbit(1).radius, distance);
  }

  press();
  InputScript::Tap(KeyCode::Space);
  game.Seconds(1);
  EXPECT_FALSE(carpet->IsActived()) << "a jump leaves it";
  press();
  EXPECT_TRUE(carpet->IsActived());
  press();
  EXPECT_FALSE(carpet->IsActived()) << "so does a second press of its button";

  carpet->Equip();
  press();
  Road::Runner()->Kill(Killer_Type::Other);
  // The carpet is an object of its own at the root of the scene and doesn't vanish with the
  // runner, so its removal needs a check of its own.
  game.Seconds(1.5);
  EXPECT_FALSE(isCarpetOut()) << "the carpet goes away after a death";
}

TEST(CharacterEffectTest, ASecondFreezeBeginsAnewAndARevivalEndsIt) {
  PartsCourse game;
  const Ref<Character_Effect>& effect = Road::Runner()->Effect();
  auto isFrozen = [] {
    return Road::Runner()->Controller()->CurrentState() == CharacterKC::State::Freeze;
  };
  effect->AddEffect(Effect_Type::Freeze);
  game.Seconds(Factory_Effect::FreezeDuration() - 1);
  effect->AddEffect(Effect_Type::Freeze);
  // Now one second past the end of the first freeze, but only two seconds into the second. If the
  // second had not started the time anew, the runner would be free already.
  game.Seconds(2);
  EXPECT_TRUE(isFrozen());
  Road::Runner()->Revive(Road::RunnersPlace(), {1, 0, 0, 0});
  game.Seconds(0.2);
  EXPECT_FALSE(isFrozen());

  effect->AddEffect(Effect_Type::Freeze);
  EXPECT_TRUE(game.Until([&] { return effect->IsEffectActive(Effect_Type::None); }));
  // The effect is over one frame before the controller is asked, which leaves it time to quit its
  // own state.
  game.Frame();
  EXPECT_FALSE(isFrozen());
  EXPECT_TRUE(Road::Runner()->IsShielded()) << "or the next blow would freeze it again at once";
}

TEST(CharacterEffectTest, PoisonTurnsTheSteeringRoundForAWhile) {
  PartsCourse game;
  Road::Runner()->Effect()->AddEffect(Effect_Type::Poison);
  InputScript::Press(KeyCode::W);
  // W stays pressed through both rounds. In the first the poisoned runner goes backwards, so z
  // falls; the wait then outlasts the poison, and in the second round the same key takes it
  // forwards.
  for (bool isPoisoned : {true, false}) {
    const float start = Road::RunnersPlace().z;
    game.Seconds(0.5);
    EXPECT_EQ(Road::RunnersPlace().z < start, isPoisoned);
    game.Seconds(Factory_Effect::PoisonDuration());
    // Puts the runner back on the course, so the second round doesn't begin where the backward
    // walk ended.
    Road::Runner()->Revive({0, 0.1f, 10}, {1, 0, 0, 0});
  }
}

TEST(CharacterUiTest, TheSecondsOfAFrozenFigureFadeWithItButNeverThePlayersOwn) {
  PartsCourse game;
  Ref<Character> racer;
  // Needs an NPC that has a text and stands on the ground.
  for (const Ref<Character>& each : Scenes::FindAll<Character>())
    if (!each->IsPlayer() && each->UI() && each->IsGrounded()) racer = each;
  ASSERT_TRUE(racer);
  for (const Ref<Character>& each : {racer, Road::Runner()})
    each->Effect()->AddEffect(Effect_Type::Freeze);
  const auto shownOver = [&](const Ref<Character>& character) {
    // Gives the text time to follow the new position and to finish fading before its alpha is
    // read.
    game.Seconds(0.2);
    return character->UI()->GetInChildren<Text>()->Alpha();
  };
  const Transform& eye = Camera::Main()->GetTransform();
  // Just in front of the camera and below it, so that the text over the racer's head would fill
  // the view.
  racer->SetPosition(eye.Position() + 1.6f * eye.Forward() - 1.5f * kUp);
  EXPECT_EQ(shownOver(racer), 0);
  game.Keep("frozen_near");
  EXPECT_EQ(shownOver(Road::Runner()), 1);
  // Beside the runner and away from the camera, where the text has to come back.
  racer->SetPosition(Road::RunnersPlace() + Vec3(2, 0, 1));
  EXPECT_EQ(shownOver(racer), 1);
  game.Keep("frozen_far");
}

TEST(CharacterUiTest, TheSecondsStandAboveTallHats) {
  PartsCourse game;
  Road::Runner()->Effect()->AddEffect(Effect_Type::Freeze);
  for (const Shared<Character_Skin_Asset>& skin : Factory_Character::SkinNormal()) {
    Road::Runner()->Renderer()->LoadSkin(skin);
    // One frame lets the text move to the height of the new figure.
    game.Frame();
    game.Keep("seconds_" + skin->ID());
    const Vec3 top = PartsCourse::Figure()->Renderer()->LocalBounds().Max();
    // The bounds are local to the figure, so the runner's own height is added to get the top of
    // the hat in the world.
    EXPECT_GT(Road::Runner()->UI()->GetTransform().Position().y, Road::RunnersPlace().y + top.y)
        << skin->ID();
  }
}

TEST(CharacterFallDetectorTest, OnlyAFallIntoTheVoidKills) {
  // Far to the side of the course, where there is no ground under the runner.
  const Vec3 edge{200, 0, 0};
  // A ground of 0 stands for the void, -14 for a floor at that depth.
  for (float ground : {0.0f, -14.0f}) {
    PartsCourse game;
    if (ground < 0) {
      Ref<SceneObject> floor = SceneObject::Create("Floor");
      // The box is 1 high and placed by its centre, so with the centre at -14.5 its top is at -14.
      floor->GetTransform().SetPosition(edge + Vec3(0, ground - 0.5f, 0));
      floor->Add<BoxCollider>([](BoxCollider& box) { box.SetSize({20, 1, 20}); });
    }
    Road::Runner()->Teleport(edge, {1, 0, 0, 0});
    EXPECT_EQ(game.Until([] { return Road::Runner()->IsDead(); }, 3), ground == 0);
    // In the void the runner dies after falling about 10. Above the floor it falls 14, further
    // than that, and still lives, because there is something to land on.
    EXPECT_NEAR(Road::RunnersPlace().y, ground < 0 ? ground : -10, 1);
  }
}

TEST(CharacterFallDetectorTest, AFallOffAnEdgeKillsAfterTenMetres) {
  PartsCourse game;
  const Ref<Character>& runner = Road::Runner();
  for (int pose = 0; pose < 6; ++pose) {
    // Six headings, 60 degrees apart from 0 to 300, so that the push over the edge goes a
    // different way each time.
    runner->Revive({200, 0, 0}, EulerDegrees({0, 60.0f * static_cast<float>(pose), 0}));
    // Speed left over from the round before would make this fall faster and carry the runner
    // deeper before it dies.
    EXPECT_EQ(runner->Motor()->BaseVelocity(), Vec3(0)) << "the last fall is over";
    runner->Attack()->OnHitRope(runner, kForward);
    ASSERT_TRUE(game.Until([&] { return runner->IsDead(); }, 4));
    // Death is due at about -10; the 2 beyond it allow for the distance covered between two
    // checks.
    EXPECT_GT(Road::RunnersPlace().y, -12);
  }
}

TEST(CharacterFallDetectorTest, AFallCountsFromTheLastTeleport) {
  PartsCourse game;
  Road::Runner()->Teleport({200, 0, 0}, {1, 0, 0, 0});
  ASSERT_TRUE(game.Until([] { return Road::RunnersPlace().y < -8; }, 3));
  // Moved just before the fall would have killed it, from about -8 to -14.
  Road::Runner()->SetPosition({200, -14, 0});
  ASSERT_TRUE(game.Until([] { return Road::RunnersPlace().y < -20; }, 3));
  // Below -20 the runner has fallen more than 20 from its first place, but only about 6 from the
  // new one. It is alive only if the count began again at the move.
  EXPECT_FALSE(Road::Runner()->IsDead());
  EXPECT_TRUE(game.Until([] { return Road::Runner()->IsDead(); }, 3));
}

TEST(CharacterSkinSwitcherTest, AGroupCanBeUsedAgainAfterAnother) {
  PartsCourse game;
  Ref<Character_Skin_Switcher_Group>
      one = SceneObject::Create("One")->Add<Character_Skin_Switcher_Group>(),
      other = SceneObject::Create("Other")->Add<Character_Skin_Switcher_Group>();
  const Ref<Character>& runner = Road::Runner();
  EXPECT_TRUE(one->CanEquip(runner));
  one->NotifyEquipped(runner);
  // Another character changes its skin, which must not free the group for the runner.
  Parlex::StaticBus<Event_Character_Skin_Equip>::Post(
      {.character = Scenes::FindFirst<AI>()->Character()});
  EXPECT_FALSE(one->CanEquip(runner));
  EXPECT_TRUE(other->CanEquip(runner));
  // Using the second group is what makes the first one available again.
  other->NotifyEquipped(runner);
  EXPECT_TRUE(one->CanEquip(runner));
}

TEST(CharacterSkinTest, OverlaysLeaveItsLooksUnchanged) {
  PartsCourse game;
  Ref<Character_Skin> figure = PartsCourse::Figure();
  const std::vector<Shared<Material>> own = figure->Renderer()->SharedMaterials();
  figure->SetStealthAlphaImmediate(0.4f);
  figure->SetColorOverride(Color::Green);
  EXPECT_FALSE(figure->Renderer()->Block().IsEmpty());
  figure->SetFreezeEffect(true);
  // The colour is taken away while the figure is still frozen, so ending the freeze must not bring
  // it back.
  figure->ClearColorOverride();
  figure->SetFreezeEffect(false);
  figure->Stealth(true, 0.2f);
  // Outlasts the fade of 0.2 seconds; only afterwards can the block be empty.
  game.Seconds(0.3);
  EXPECT_TRUE(figure->Renderer()->Block().IsEmpty());
  EXPECT_EQ(figure->Renderer()->SharedMaterials(), own);
}

}  // namespace
}  // namespace Game
