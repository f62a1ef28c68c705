/*
 * Holds both selections in one session object that exists from InitSession to CleanSession;
 * outside of that the getters return null, which Select and Unselect accept.
 */
#include "game/paint/paint_static.h"

#include <memory>

#include "engine/core/run_static.h"
#include "game/paint/field/field_expand.h"
#include "game/paint/keycap/keycap_lever.h"

namespace Game {
namespace {

struct Session {
  PKB_Static::Selection<PKB_Field_Expand> expand;
  PKB_Static::Selection<PKB_Item_RNG_Lever> lever;
};
RunStatic<std::unique_ptr<Session>> s_session;

}  // namespace

PKB_Static::Selection<PKB_Field_Expand>* PKB_Static::SelectedExpand() {
  return *s_session ? &(*s_session)->expand : nullptr;
}
PKB_Static::Selection<PKB_Item_RNG_Lever>* PKB_Static::SelectedRngLever() {
  return *s_session ? &(*s_session)->lever : nullptr;
}
// A second call replaces the session, and pointers from the getters end with the old one.
void PKB_Static::InitSession() { *s_session = std::make_unique<Session>(); }
void PKB_Static::CleanSession() { s_session->reset(); }

}  // namespace Game
