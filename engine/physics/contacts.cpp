/*
 * Compares where carried shapes stood before a physics step with where they stand after it, and
 * turns the differences into enter and exit calls. BeginStep must run before the bodies move,
 * because EndStep derives each shape's way from the centre stored there. EndStep stamps the
 * touches that still hold with the step's number, adds new ones and then takes out those left
 * unstamped. Receivers are called last, when the comparing is done.
 */
#include "engine/physics/contacts.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace {

RunStatic<Contacts> s_contacts;

// A capsule at rest keeps a little distance from what it leans on. The second number is larger, so
// that a touch does not flicker.
constexpr float kSolidTouch = 0.01f;
constexpr float kSolidLeave = 0.02f;

float SmallestHalf(const ColliderShape& shape) {
  if (shape.kind == ColliderShape::Kind::Round) return shape.radius;
  Vec3 half = (shape.high - shape.low) * 0.5f;
  return std::min({half.x, half.y, half.z});
}

// How far it has moved in this step.
Vec3 WayOf(const ColliderShape& shape) {
  return shape.carrier ? shape.Center() - shape.stepStart : Vec3(0);
}

// Whether the shape could have jumped over something on this way.
bool IsFar(const Vec3& way, const ColliderShape& shape) {
  // A round shape of radius 0.5 is far once it has moved more than 0.25. A flat one has a half of
  // 0, so the slightest movement counts.
  float half = SmallestHalf(shape);
  return SquaredLength(way) > half * half * 0.25f;
}

bool FeelEachOther(const ColliderShape& shape, const ColliderShape& other) {
  ColliderCarrier *carrier = shape.carrier.Get(), *otherCarrier = other.carrier.Get();
  return !ColliderCarrier::DoPass(carrier, otherCarrier) &&
         (!carrier || carrier->Feels(other.collider)) &&
         (!otherCarrier || otherCarrier->Feels(shape.collider));
}

// Finds where and when in this step the two came as near as `touch`; false if they didn't.
bool FindFirstTouch(const ColliderShape& shape, const ColliderShape& other, float touch, Gap& gap,
                    float& when) {
  const Vec3 otherWay = WayOf(other), way = WayOf(shape) - otherWay;
  if (!IsFar(way, shape)) {
    gap = shape.GapTo(other, Vec3(0), kSolidTouch);
    return gap.distance <= touch;
  }
  // As seen from the other one, which stays where it ended.
  float length = glm::length(way), distance = length;
  // A shift of zero puts the shape where it began relative to the other one, a shift of `way`
  // where it ended.
  auto measure = [&](const Vec3& shift, const Triangle* part) {
    return shape.GapTo(other, shift - way, length, part);
  };
  if (!other.FindTouch(glm::min(shape.low, shape.low - way), glm::max(shape.high, shape.high - way),
                       way / length, touch, measure, distance, gap))
    return false;
  // With a way of 2 and a touch after 0.5, `when` is 0.25. The other shape still had three
  // quarters of its own way ahead, so the point, found at its final place, moves back by that
  // much.
  when = distance / length;
  gap.point -= otherWay * (1 - when);
  return true;
}

Vec3 SpeedOf(const ColliderShape& shape, const Vec3& point) {
  const ColliderCarrier* carrier = shape.carrier.Get();
  if (!carrier) return Vec3(0);
  // The way these covered may already be cut short by the contact, so the speed from before it
  // counts.
  if (carrier->IsMotor() || carrier->IsFree()) return carrier->SpeedBeforeContact(point);
  return (shape.Center() - shape.stepStart) / Clock::StepLength();
}

// Multiplies the closing speed along the normal, 0 when the two part, by the mass of the heavier
// motor or free body. Other carriers count only when that gives no mass: a free body of mass 2
// that meets a carrier of neither kind with mass 50 at speed 3 gives 6.
float ImpulseOf(const ColliderShape& first, const ColliderShape& second, const Gap& gap) {
  Vec3 speed = SpeedOf(first, gap.point) - SpeedOf(second, gap.point);
  float closing = std::max(0.0f, -glm::dot(speed, gap.normal));
  float mass = 0, otherMass = 0;
  for (const ColliderShape* shape : {&first, &second}) {
    const ColliderCarrier* carrier = shape->carrier.Get();
    if (!carrier) continue;
    bool gives = carrier->IsMotor() || carrier->IsFree();
    float& most = gives ? mass : otherMass;
    most = std::max(most, carrier->ContactMass());
  }
  return closing * (mass > 0 ? mass : otherMass);
}

bool IsPresent(const Ref<Collider>& collider) {
  return collider && collider->IsActiveAndEnabled() && !collider->Owner().IsDestroyPending();
}

using ContactHook = void (IContactReceiver::*)(const Contact&);

void CallEach(const std::vector<ContactReceivers::Entry>& receivers, ContactHook hook,
              const Contact& contact) {
  for (const ContactReceivers::Entry& entry : receivers)
    if (entry.component) Guarded(entry.component.Get(), [&] { (entry.receiver->*hook)(contact); });
}

}  // namespace

// Searches the components again only when the object, the number of its components or the last of
// them has changed. The object must have at least one component.
const std::vector<ContactReceivers::Entry>& ContactReceivers::Of(SceneObject& object) {
  const auto& components = object.Components();
  if (object.Id() == _object && components.size() == _count &&
      components.back()->Id() == _lastComponent)
    return _entries;
  _object = object.Id();
  _count = components.size();
  _lastComponent = components.back()->Id();
  _entries.clear();
  for (const auto& component : components)
    if (auto* receiver = dynamic_cast<IContactReceiver*>(component.get()))
      _entries.push_back({component.get(), receiver});
  return _entries;
}

Contacts& Contacts::Get() { return *s_contacts; }

// The flush comes first so that moves made between steps are not taken for movement within this
// one.
void Contacts::BeginStep() {
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  for (ColliderShape* shape : world.carriedShapes) shape->stepStart = shape->Center();
}

void Contacts::EndStep() {
  CollisionWorld& world = CollisionWorld::Get();
  world.Flush();
  ++_step;
  _exits.clear();
  _enters.clear();
  for (ColliderShape* shape : world.carriedShapes) CompareWithNeighbours(*shape);
  EndTouches();
  // Hooks run nothing of this class but Forget, which leaves these lists alone.
  for (const Change& change : _exits) Notify(change, false);
  for (const Change& change : _enters) Notify(change, true);
}

void Contacts::CompareWithNeighbours(ColliderShape& shape) {
  Vec3 way = WayOf(shape);
  bool isFast = IsFar(way, shape);
  // The margin is the wider of the two: with the narrower one, a touch at a gap of 0.015 could be
  // missed here and end too early.
  Vec3 from = shape.low - kSolidLeave, to = shape.high + kSolidLeave;
  if (isFast) {
    from = glm::min(from, from - way);
    to = glm::max(to, to - way);
  }
  int layer = shape.Layer();
  CollisionWorld::Get().VisitAll(shape, from, to, [&](ColliderShape& other) {
    if (!other.Overlaps(from, to) || !Layers::Meet(layer, other.Layer())) return;
    if (shape.carrierId == other.carrierId) return;
    // Of two slow shapes only the older one tests the pair, unless it is a triangle mesh.
    if (other.carrier && !isFast && other.order < shape.order &&
        other.kind != ColliderShape::Kind::Triangles && !IsFar(WayOf(other), other))
      return;
    Compare(shape, other);
  });
}

void Contacts::Compare(ColliderShape& shape, ColliderShape& other) {
  bool isTrigger = shape.isTrigger || other.isTrigger;
  // Sorting by order lets both shapes find the same entry: 7 and 3 give 3, 7 from either side. The
  // trigger flag is part of the key, so a solid touch does not live on as a trigger's.
  Pair pair{std::min(shape.order, other.order), std::max(shape.order, other.order), isTrigger};
  auto known = std::ranges::lower_bound(_touches, pair, {}, &Touch::pair);
  bool didTouch = known != _touches.end() && known->pair == pair;
  // Two fast shapes get here from both sides; the first visit settles a touch for this step.
  if (didTouch && known->seenStep == _step) return;
  if (!isTrigger && !FeelEachOther(shape, other)) return;
  if (didTouch) {
    float distance = shape.GapTo(other, Vec3(0), kSolidLeave).distance;
    if (distance <= (isTrigger ? 0 : kSolidLeave)) known->seenStep = _step;
    return;
  }
  Gap gap;
  float when = 1;
  if (!FindFirstTouch(shape, other, isTrigger ? 0 : kSolidTouch, gap, when)) return;
  _touches.insert(known, {pair, &shape, &other, _step});
  shape.hasTouched = other.hasTouched = true;
  // Keeps the enters in the order of their time within the step; equal times stay in the order
  // found.
  _enters.insert(std::ranges::upper_bound(_enters, when, {}, &Change::when),
                 {&shape.collider, &other.collider, isTrigger, when, gap.point, gap.normal,
                  isTrigger ? 0 : ImpulseOf(shape, other, gap)});
}

void Contacts::EndTouches() {
  auto isCarried = [](const ColliderShape& shape) {
    return shape.place == ColliderShape::Place::Carried;
  };
  std::erase_if(_touches, [&](const Touch& touch) {
    const ColliderShape &first = *touch.first, &second = *touch.second;
    if (touch.seenStep == _step || !first.isInWorld || !second.isInWorld) return false;
    // Two shapes that have both lost their body were not compared.
    if (!isCarried(first) && !isCarried(second)) return false;
    // A touch whose kind has changed goes without an exit; if the two still touch, Compare enters
    // it anew under the other kind.
    if (touch.pair.isTrigger == (first.isTrigger || second.isTrigger))
      _exits.push_back({&first.collider, &second.collider, touch.pair.isTrigger});
    return true;
  });
}

void Contacts::Notify(const Change& change, bool isEnter) {
  if (!IsPresent(change.first) || !IsPresent(change.second)) return;
  ContactHook hook =
      isEnter ? &IContactReceiver::OnCollisionEnter : &IContactReceiver::OnCollisionExit;
  if (change.isTrigger)
    hook = isEnter ? &IContactReceiver::OnTriggerEnter : &IContactReceiver::OnTriggerExit;
  Contact contact{change.first, change.second, change.point, change.normal, change.impulse};
  // The first round speaks for `first`, with the normal out of `second`; the swap and the negation
  // then turn the contact round for the other side.
  for (int side = 0; side < 2; ++side) {
    Collider* own = contact.own.Get();
    if (!own) return;
    ColliderShape& shape = *own->Shape();
    CallEach(shape.receivers.Of(shape.object), hook, contact);
    ColliderCarrier* carrier = shape.carrier.Get();
    // Receivers on the carrier's own object were already called above when the collider sits
    // there, and would otherwise hear of the contact twice.
    if (carrier && &carrier->Owner() != &shape.object)
      CallEach(shape.carrierReceivers.Of(carrier->Owner()), hook, contact);
    std::swap(contact.own, contact.other);
    contact.normal = -contact.normal;
  }
}

// Touches hold bare pointers, so a shape must pass through here before it is destroyed. The
// partner keeps its flag, which costs no more than a vain search later.
void Contacts::Forget(ColliderShape& shape) {
  if (!shape.hasTouched) return;
  shape.hasTouched = false;
  std::erase_if(_touches, [&](const Touch& touch) {
    return touch.first == &shape || touch.second == &shape;
  });
}
