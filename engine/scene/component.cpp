/*
 * Connects a component with its owner and with World, which keeps track of who takes part in each
 * tick. The base versions of the four tick hooks only report that the component has no tick of
 * that kind, so an override must not call them.
 */
#include "engine/scene/component.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/world.h"

Transform& Component::GetTransform() const { return _owner->GetTransform(); }
RectTransform* Component::GetRect() const { return _owner->GetRect(); }

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  // Before the component has an owner only the flag changes.
  if (_owner) World::EnabledChanged(*this);
}

bool Component::IsActiveAndEnabled() const {
  return _enabled && _owner && _owner->ActiveInHierarchy();
}

Event<>& Component::Ending() {
  if (!_ending) _ending = std::make_unique<Event<>>();
  return *_ending;
}

void Component::OnInput() { World::MarkTickless(*this, World::Input); }
void Component::OnUpdate() { World::MarkTickless(*this, World::Update); }
void Component::OnLateUpdate() { World::MarkTickless(*this, World::LateUpdate); }
void Component::OnFixedUpdate() { World::MarkTickless(*this, World::FixedUpdate); }
