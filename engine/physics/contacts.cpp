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

// Moves the shape along the last part of its way and finds where the two touch first. At the end
// of the way the shift is zero.
bool SweepTo(const ColliderShape& shape, const Vec3& way, const ColliderShape& other, float touch,
             float& when, Gap& gap) {
  float length = glm::length(way), distance = length;
  auto measure = [&](const Vec3& shift, const Triangle* part) {
    return shape.GapTo(other, shift - way, length, part);
  };
  if (!other.FindTouch(glm::min(shape.low, shape.low - way), glm::max(shape.high, shape.high - way),
                       way / length, touch, measure, distance, gap))
    return false;
  when = distance / length;
  return true;
}

Vec3 SpeedOf(const ColliderShape& shape, const Vec3& point) {
  const ColliderCarrier* carrier = shape.carrier.Get();
  if (!carrier) return Vec3(0);
  if (carrier->IsMotor() || carrier->IsFree()) return carrier->SpeedBeforeContact(point);
  return (shape.Center() - shape.stepStart) / Clock::StepLength();
}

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

}  // namespace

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
  for (ColliderShape* shape : world.carriedShapes) Compare(*shape);
  for (ColliderShape* shape : world.carriedShapes) {
    std::erase_if(shape->touches, [&](const TouchingPair& touch) {
      if (touch.seenStep == _step || !touch.other->isInWorld) return false;
      --touch.other->touchedBy;
      if (touch.isTrigger == (shape->isTrigger || touch.other->isTrigger))
        _exits.push_back({&shape->collider, &touch.other->collider, Vec3(0), Vec3(0), 0, 1,
                          static_cast<uint32_t>(_exits.size()), touch.isTrigger});
      return true;
    });
  }
  auto byTime = [](const Change& a, const Change& b) {
    return a.when != b.when ? a.when < b.when : a.place < b.place;
  };
  std::sort(_enters.begin(), _enters.end(), byTime);
  // Handlers run nothing of this class but Forget, which leaves these lists alone.
  for (const Change& change : _exits) Tell(change, false);
  for (const Change& change : _enters) Tell(change, true);
}

void Contacts::Compare(ColliderShape& shape) {
  CollisionWorld& world = CollisionWorld::Get();
  Vec3 way = shape.Center() - shape.stepStart;
  float half = SmallestHalf(shape);
  bool isFast = SquaredLength(way) > half * half * 0.25f;
  Vec3 from = shape.low - kSolidLeave, to = shape.high + kSolidLeave;
  if (isFast) {
    from = glm::min(from, from - way);
    to = glm::max(to, to - way);
  }
  int layer = shape.Layer();
  world.VisitAll(shape, from, to, [&](ColliderShape& other) {
    if (!other.Overlaps(from, to) || !Layers::Meet(layer, other.Layer())) return;
    if (shape.carrierId == other.carrierId) return;
    Vec3 otherWay(0);
    if (other.carrier) {
      otherWay = other.Center() - other.stepStart;
      float otherHalf = SmallestHalf(other);
      bool isOtherFast = SquaredLength(otherWay) > otherHalf * otherHalf * 0.25f;
      // Of two slow shapes only the older one tests the pair, unless it is a triangle mesh.
      if (!isFast && !isOtherFast && other.order < shape.order &&
          other.kind != ColliderShape::Kind::Triangles)
        return;
    }
    bool isElder = !other.carrier || shape.order < other.order;
    ColliderShape& keeper = isElder ? shape : other;
    ColliderShape& kept = isElder ? other : shape;
    bool isTrigger = shape.isTrigger || other.isTrigger;
    if (keeper.touchedBy > 0) SwapRanks(kept, keeper);
    auto known = std::ranges::find(keeper.touches, &kept, &TouchingPair::other);
    bool isKnown = known != keeper.touches.end() && known->isTrigger == isTrigger;
    if (isKnown && known->seenStep == _step) return;
    if (!isTrigger && ColliderCarrier::DoPass(shape.carrier.Get(), other.carrier.Get())) return;
    if (!isTrigger && ((shape.carrier && !shape.carrier->Feels(other.collider)) ||
                       (other.carrier && !other.carrier->Feels(shape.collider))))
      return;

    if (isKnown) {
      float distance = shape.GapTo(other, Vec3(0), kSolidLeave).distance;
      if (distance <= (isTrigger ? 0 : kSolidLeave)) known->seenStep = _step;
      return;
    }
    Gap gap;
    float when = 1;
    float touch = isTrigger ? 0 : kSolidTouch;
    Vec3 relative = way - otherWay;
    if (SquaredLength(relative) > half * half * 0.25f) {
      if (!SweepTo(shape, relative, other, touch, when, gap)) return;
      gap.point -= otherWay * (1 - when);
    } else {
      gap = shape.GapTo(other, Vec3(0), kSolidTouch);
      if (gap.distance > touch) return;
    }
    if (known != keeper.touches.end()) {
      known->isTrigger = isTrigger;
      known->seenStep = _step;
    } else {
      Keep(keeper, {&kept, isTrigger, _step});
    }
    _enters.push_back({&shape.collider, &other.collider, gap.point, gap.normal,
                       isTrigger ? 0 : ImpulseOf(shape, other, gap), when,
                       static_cast<uint32_t>(_enters.size()), isTrigger});
  });
}

void Contacts::Keep(ColliderShape& keeper, const TouchingPair& touch) {
  if (!keeper.isKeeper) _keepers.push_back(&keeper);
  keeper.isKeeper = true;
  keeper.touches.push_back(touch);
  ++touch.other->touchedBy;
}

// One of the two may have got a body, or lost it, since they met.
void Contacts::SwapRanks(ColliderShape& before, ColliderShape& now) {
  auto known = std::ranges::find(before.touches, &now, &TouchingPair::other);
  if (known == before.touches.end()) return;
  Keep(now, {&before, known->isTrigger, known->seenStep});
  before.touches.erase(known);
  --now.touchedBy;
}

void Contacts::Tell(const Change& change, bool isEnter) {
  if (!IsPresent(change.first) || !IsPresent(change.second)) return;
  for (bool isFirst : {true, false}) {
    Contact contact{change.first, change.second, change.point, change.normal, change.impulse};
    if (!isFirst) {
      std::swap(contact.own, contact.other);
      contact.normal = -contact.normal;
    }
    Collider* own = contact.own.Get();
    if (!own) return;
    ColliderShape& shape = *own->Shape();
    auto tell = [&](const std::vector<ContactReceivers::Entry>& entries) {
      for (size_t i = 0; i < entries.size(); ++i) {
        ContactReceivers::Entry entry = entries[i];
        if (!entry.component) continue;
        try {
          if (change.isTrigger)
            isEnter ? entry.receiver->OnTriggerEnter(contact)
                    : entry.receiver->OnTriggerExit(contact);
          else
            isEnter ? entry.receiver->OnCollisionEnter(contact)
                    : entry.receiver->OnCollisionExit(contact);
        } catch (const std::exception& error) {
          Log::Error(error.what(), entry.component.Get());
        } catch (...) {
          Log::Error("something unknown was thrown", entry.component.Get());
        }
      }
    };
    tell(shape.receivers.Of(shape.object));
    ColliderCarrier* carrier = shape.carrier.Get();
    if (carrier && &carrier->Owner() != &shape.object)
      tell(shape.carrierReceivers.Of(carrier->Owner()));
  }
}

void Contacts::Forget(ColliderShape& shape) {
  for (const TouchingPair& touch : shape.touches) --touch.other->touchedBy;
  shape.touches.clear();
  if (shape.isKeeper) std::erase(_keepers, &shape);
  shape.isKeeper = false;
  if (shape.touchedBy == 0) return;
  shape.touchedBy = 0;
  for (ColliderShape* other : _keepers)
    std::erase_if(other->touches, [&](const TouchingPair& touch) { return touch.other == &shape; });
}
