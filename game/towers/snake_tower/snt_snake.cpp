/*
 * Drives a snake whose head follows a path while its segments are laid along the track the head
 * has left. OnCreate builds head, body and states but leaves the snake stopped, and Init then puts
 * it at its pit and starts the patrol. Contacts and sight events of the head come back to the
 * snake, which turns them into state changes, while the states steer it through the calls here.
 * The chase target is shared by both sides and is changed through SetChaseTarget, so that the mark
 * on the character stays in step with it.
 */
#include "game/towers/snake_tower/snt_snake.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"
#include "game/character/character.h"
#include "game/character/character_static.h"
#include "game/towers/snake_tower/character_snt_tower.h"
#include "game/towers/snake_tower/factory_snt_tower.h"
#include "game/towers/snake_tower/snt_snake_states.h"

namespace Game {

REGISTER_TYPE(SNT_Snake, "Game.SNT_Snake", MonoCached);
REGISTER_TYPE(SNT_Snake_Head, "Game.SNT_Snake_Head", MonoCached);

void SNT_Snake::Describe(Fields& fields) {
  fields("_AIPath", _AIPath);
  fields("_head", _head);
  fields("_body", _body);
  fields("_asInsideJumpscare", _asInsideJumpscare);
  fields("InitialBodyCount", _initialBodyCount);
  fields("SegmentSpacing", _segmentSpacing);
  fields("SampleMinDistance", _sampleMinDistance);
  fields("_bodyOffsetToHead", _bodyOffsetToHead);
  fields("_heads", _heads);
}

// ---- Birth and end

void SNT_Snake::OnCreate() {
  // The head must come first, because AddBody takes the segment template and the colour from it.
  CreateHead();
  if (!_head) Log::Error("SNT_Snake: head not assigned.");
  for (int i = 0; i < _initialBodyCount; ++i) AddBody();
  // Seeded after the segments are made, so they start at the head and FollowHead has a first point
  // to measure from.
  if (_head) _posHistory = {_head->Position()};
  AddSnakeStates(_stateMachine, *this);
  _stateMachine.ChangeState(SNT_Snake_State::Stop);
  if (_asInsideJumpscare) _asInsideJumpscare->SetVolume(0);  // until the player is near
  SetMoveSpeed(Factory_SNTTower::SnakeMoveSpeed());
}

void SNT_Snake::CreateHead() {
  if (_heads.empty()) return Log::Error("SNT_Snake: no heads assigned.");
  Ref<SceneObject> head = ExtensionsGameObject::Create(
      ExtensionsList::GetRandom(_heads), _head ? _head : Ref<Transform>(&GetTransform()));
  if (!head) return;
  head->GetTransform().SetLocalPosition(Vec3(0));
  head->GetTransform().SetLocalRotation(Quat(1, 0, 0, 0));
  _activeHead = head->Get<SNT_Snake_Head>();
  if (_activeHead) _activeHead->SetSnake(this);
  _colliders = head->GetAllInChildren<Collider>(true);
  // OnDestroy hands the same list back to Unregister, so _colliders must not change in between.
  Parlex::OptScriptLookup::Register(Ref<Component>(this), _colliders);
}

void SNT_Snake::Init(const Ref<SNT_Snake_Pit>& pit) {
  // Floor() goes through the owned pit, and Patrol picks its nodes from Floor(), so the pit has to
  // be known before anything below.
  _ownedPit = pit;
  if (Ref<SNT_Tower_Floor> floor = Floor()) floor->SetSnake(this);
  if (pit) {
    GetTransform().SetPosition(pit->GetTransform().Position());
    GetTransform().SetRotation(pit->GetTransform().Rotation());
  }
  _stateMachine.ChangeState(SNT_Snake_State::Patrol);
  for (const Ref<Transform>& body : _bodies) {
    body->SetPosition(GetTransform().Position());
    body->SetRotation(GetTransform().Rotation());
  }
  // While the track is shorter than a segment's distance, that segment waits at the oldest point.
  // The body thus leaves the pit piece by piece: with a spacing of 0.5 the third segment starts to
  // move after the head has gone 1.5.
  if (_head) _posHistory = {_head->Position()};  // it comes out of the pit, not from afar
}

void SNT_Snake::OnDestroy() {
  Parlex::OptScriptLookup::Unregister(Ref<Component>(this), _colliders);
  // Takes the mark off the character, which may well outlive the snake.
  SetChaseTarget({});
}

void SNT_Snake::SetMoveSpeed(float speed) {
  if (_AIPath) _AIPath->SetMaxSpeed(speed);
}
bool SNT_Snake::Chase(const Vec3& point) {
  _AIPath->SetDestination(point);
  return _AIPath->Reached();
}
void SNT_Snake::TurnHead(float degrees) {
  if (_head) _head->SetLocalRotation(EulerDegrees({0, degrees, 0}));
}
// ReturnToPit can't be interrupted by a sighting or a lost target. EndReturnToPit changes the
// machine directly for that reason. A second request to return is dropped as well, so it doesn't
// restart the timer.
void SNT_Snake::SwitchState(SNT_Snake_State state) {
  if (_stateMachine.CurrentState() != SNT_Snake_State::ReturnToPit)
    _stateMachine.ChangeState(state);
}

// ---- What it sees

void SNT_Snake::OnCharacterEnterVisible(const Ref<Character>& character) {
  // No target is set here. The next scan of the Chase state picks one by the stricter rules of
  // MayHunt, and goes back to Patrol if there is none.
  if (!character->IsInSafeZone().Value()) SwitchState(SNT_Snake_State::Chase);
}

void SNT_Snake::OnCharacterExitVisible(const Ref<Character>& character) {
  // Somebody else leaving the range doesn't disturb the chase.
  if (!_chaseTarget || character != _chaseTarget) return;
  // This may pick the same character again, since MayHunt asks for floor and camera but not for
  // the range of the head. The chase then simply goes on.
  SetChaseTarget(PickNearestVisibleCharacter());
  if (!_chaseTarget) GiveUp(character);
}

// Looks around for the target, unless it was bitten or can't be harmed.
void SNT_Snake::GiveUp(const Ref<Character>& target) {
  const bool isHiding =
      target->State() == Character_State::Alive && !target->IsPermanentShieldEnabled();
  // ReturnToPatrol walks to the last known position first, which makes sense for a target that is
  // still alive and can be harmed. For the others the snake goes straight back to its nodes.
  SwitchState(isHiding ? SNT_Snake_State::ReturnToPatrol : SNT_Snake_State::Patrol);
}

void SNT_Snake::OnExitSnakePitFloor() {
  SetChaseTarget({});
  SwitchState(SNT_Snake_State::ReturnToPit);
}

static Ref<Character_SNTTower> GuestOf(const Ref<Character>& character) {
  return character ? character->GetCached<Character_SNTTower>() : nullptr;
}

// The common rule for who counts as prey, used both to start a chase and to choose its target. A
// character without the tower component is left alone, and so is one that has just arrived.
bool SNT_Snake::MayHunt(const Ref<Character>& character) const {
  if (!character || character->State() != Character_State::Alive ||
      character->IsPermanentShieldEnabled() || character->IsInSafeZone().Value() ||
      !character->IsVisibleOnCamera().Value())
    return false;
  Ref<Character_SNTTower> guest = GuestOf(character);
  return guest && guest->StandsOn(Floor()) && !guest->HasJustArrived();
}

// Stricter than PickNearestVisibleCharacter: the prey must also be inside the range of the head or
// be seen by the floor. A chase begins by sight, but goes on as long as MayHunt holds.
bool SNT_Snake::SeesPrey() const {
  return std::ranges::any_of(Character_Static::Characters(), [this](const auto& character) {
    return MayHunt(character) &&
           ((_activeHead && _activeHead->Sees(character)) || Floor()->Sees(character));
  });
}

Ref<Character> SNT_Snake::PickNearestVisibleCharacter() const {
  Ref<Character> nearest;
  float least = std::numeric_limits<float>::infinity();
  Vec3 head = HeadPosition();
  for (const Ref<Character>& character : Character_Static::Characters()) {
    if (!MayHunt(character)) continue;
    float squared = SquaredLength(character->GetTransform().Position() - head);
    // On equal distances the first in the list stays. Squares are enough here, as they are just
    // compared with each other.
    if (squared >= least) continue;
    nearest = character;
    least = squared;
  }
  return nearest;
}

void SNT_Snake::SetChaseTarget(const Ref<Character>& target) {
  // Without this, scanning the same target again would unfocus and refocus it several times a
  // second.
  if (target == _chaseTarget) return;
  if (Ref<Character_SNTTower> before = GuestOf(_chaseTarget)) before->Unfocus();
  _chaseTarget = target;
  if (Ref<Character_SNTTower> guest = GuestOf(target)) guest->Focus();
}

// A character that leaves a shelter right beside the head causes no new contact, so the distance is
// checked here.
void SNT_Snake::BiteTargetIfNear() {
  constexpr float kTouch = 1.1f;  // metres, just before they meet
  // Bite does its own checks for shelters and new arrivals, so this can be called every frame of a
  // chase.
  if (_activeHead && _chaseTarget &&
      glm::distance(_chaseTarget->GetTransform().Position(), HeadPosition()) < kTouch)
    _activeHead->Bite(_chaseTarget);
}

// ---- Its body

Vec3 SNT_Snake::HeadPosition() const {
  return _head ? _head->Position() : GetTransform().Position();
}

Ref<Transform> SNT_Snake::AddBody() {
  static const int kColorProperty = ShaderProperty::Id("_BaseColor");
  Ref<SceneObject> segment;
  if (_activeHead && _activeHead->Body()) {
    segment = ExtensionsGameObject::Create(_activeHead->Body(), _body);
    if (Ref<MeshRenderer> renderer = segment->GetInChildren<MeshRenderer>(true)) {
      // The block is read before it is changed, so its other values are kept.
      PropertyBlock look = renderer->Block();
      look.SetColor(kColorProperty, _activeHead->Color());
      renderer->SetBlock(look);
    }
  } else {
    segment = SceneObject::Create("Body", &GetTransform());
    segment->Add<MeshRenderer>()->SetMesh(Mesh::Builtin("sphere"));
    segment->GetTransform().SetLocalScale(Vec3(0.5f));
  }
  // A new segment appears at the oldest known point, at the tail end, and not on top of the head.
  // FollowHead moves it to its exact place.
  segment->GetTransform().SetPosition(_posHistory.empty() ? HeadPosition() : _posHistory.front());
  _bodies.push_back(&segment->GetTransform());
  return _bodies.back();
}

// Takes segments from the tail. An entry that is already gone is still popped, so the loop in
// ClearBodies comes to an end.
bool SNT_Snake::RemoveBody() {
  if (_bodies.empty()) return false;
  if (_bodies.back()) Destroy(Ref<SceneObject>(&_bodies.back()->Owner()));
  _bodies.pop_back();
  return true;
}
void SNT_Snake::ClearBodies() {
  while (RemoveBody()) {
  }
}

void SNT_Snake::OnLateUpdate() {
  if (_head) FollowHead();
}

void SNT_Snake::FollowHead() {
  constexpr float kAhead = 0.1f, kLeastAhead = 0.01f;
  Vec3 head = _head->Position();
  // A snake that stands still adds no points, so the track grows with the way covered and not with
  // time.
  if (_posHistory.empty() || glm::distance(_posHistory.back(), head) >= _sampleMinDistance)
    _posHistory.push_back(head);
  for (size_t i = 0; i < _bodies.size(); ++i) {
    if (!_bodies[i]) continue;
    // Segments count from one behind the head: at a spacing of 0.5 the first is 0.5 back and the
    // third 1.5.
    float distance = _segmentSpacing * static_cast<float>(i + 1);
    Vec3 point = GetPointAtDistanceAlongHistory(distance);
    // The segment looks at a track point slightly nearer to the head. The lower bound keeps that
    // point behind the head even if the spacing is tiny.
    Vec3 way = GetPointAtDistanceAlongHistory(std::max(distance - kAhead, kLeastAhead)) - point;
    _bodies[i]->SetPosition(point + _bodyOffsetToHead);
    // On a track that is still too short both points are the same and give no direction, so the
    // old rotation stays.
    if (glm::dot(way, way) > 1e-4f) _bodies[i]->SetRotation(LookRotation(way));
  }
  // Two spacings more than the last segment needs. Nine segments at 0.5 reach back 4.5, and 5.5 is
  // kept.
  TrimHistory(_segmentSpacing * static_cast<float>(_bodies.size() + 2));
}

// Measured backwards from the head. Beyond the end of the track this is the oldest place known.
Vec3 SNT_Snake::GetPointAtDistanceAlongHistory(float distance) const {
  if (_posHistory.empty()) return _head ? _head->Position() : Vec3(0);
  // Uses up the distance piece by piece from the newest point. With points at 2, 1.7 and 1 on a
  // line and a distance of 0.5, the first piece takes 0.3 and the remaining 0.2 of the next 0.7
  // lead to 1.5.
  for (size_t i = _posHistory.size() - 1; i > 0; --i) {
    const Vec3 &newer = _posHistory[i], &older = _posHistory[i - 1];
    float length = glm::distance(newer, older);
    if (distance <= length)
      return length <= 1e-4f ? older : glm::mix(newer, older, Clamp01(distance / length));
    distance -= length;
  }
  return _posHistory.front();
}

void SNT_Snake::TrimHistory(float maxLength) {
  float length = 0;
  for (size_t i = _posHistory.size(); i-- > 1;) {
    length += glm::distance(_posHistory[i], _posHistory[i - 1]);
    if (length <= maxLength) continue;
    // Keeps the point that crosses the limit, so the track still covers maxLength. Six points 1
    // apart with a limit of 2.5 lose the first two and keep a length of 3.
    _posHistory.erase(_posHistory.begin(), _posHistory.begin() + static_cast<ptrdiff_t>(i) - 1);
    return;
  }
}

// ---- The head

void SNT_Snake_Head::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_triggerRange", _triggerRange);
  fields("_animator", _animator);
  fields("_sfxBite", _sfxBite);
  fields("_body", _body);
  fields("_color", _color);
}

void SNT_Snake_Head::OnStart() {
  if (_triggerRange) _triggerRange->SetRadius(Factory_SNTTower::SnakeHeadDetectorRadius());
}

void SNT_Snake_Head::Bite(const Ref<Character>& character) {
  static const int kAttack = AnimationId("TriggerAttack");
  const Ref<Character_SNTTower> guest = GuestOf(character);
  // Kill comes last because it has an effect: it must not run for a sheltered or newly arrived
  // character. Animation and sound follow only if it succeeds.
  if (character->IsInSafeZone().Value() || (guest && guest->HasJustArrived()) ||
      !character->Kill(Killer_Type::ObstacleBypassImmortal))
    return;
  if (_animator) _animator->SetTrigger(kAttack);
  Parlex::Audio::AudioManager::Play(_sfxBite, character->GetTransform().Position());
}

void SNT_Snake_Head::OnTriggerEnterFunc(Ref<Character> character) {
  if (_snake) _snake->OnCharacterEnterVisible(character);
}
void SNT_Snake_Head::OnTriggerExitFunc(Ref<Character> character) {
  if (_snake) _snake->OnCharacterExitVisible(character);
}

}  // namespace Game
