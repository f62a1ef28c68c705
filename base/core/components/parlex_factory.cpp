/*
 * Hands out two scene object templates for the library's own notices. Each getter prefers a
 * replacement held for the run and otherwise takes the field of the config asset's instance, or
 * null when there is no instance.
 */
#include "base/core/components/parlex_factory.h"

#include "engine/core/type_registry.h"

namespace Parlex::Core {

REGISTER_TYPE(ParlexFactory, "Parlex.Core.ParlexFactory", Asset);

namespace {
RunStatic<Ref<SceneObject>> s_notificationText, s_popupDebug;
}

void ParlexFactory::Describe(Fields& fields) {
  fields("_UINotificationText", _UINotificationText);
  fields("_popupDebug", _popupDebug);
}

Ref<SceneObject> ParlexFactory::UINotificationText() {
  if (*s_notificationText) return *s_notificationText;
  Shared<ParlexFactory> factory = Instance();
  return factory ? factory->_UINotificationText : nullptr;
}

Ref<SceneObject> ParlexFactory::PopupDebug() {
  if (*s_popupDebug) return *s_popupDebug;
  Shared<ParlexFactory> factory = Instance();
  return factory ? factory->_popupDebug : nullptr;
}

// Passing null takes the replacement away again, because the getter then falls through to the
// asset.
void ParlexFactory::SetUINotificationTextOverride(const Ref<SceneObject>& replacement) {
  *s_notificationText = replacement;
}

void ParlexFactory::SetPopupDebugOverride(const Ref<SceneObject>& replacement) {
  *s_popupDebug = replacement;
}

}  // namespace Parlex::Core
