/*
 * Draws one line between two places, either following two transforms or fixed between two points.
 * PointTo stores the transforms and lets OnLateUpdate redraw the line in each frame, test for
 * arrival and notice a lost end; Show draws once and leaves following off. Both pass through
 * Begin, which replaces the options of the guide before, and Stop ends either kind. The single
 * instance holds all of this state, so two guides can't run side by side.
 */
#include "game/presentation/ui/quest_target_arrow_guide.h"

#include "engine/core/type_registry.h"
#include "engine/physics/physics.h"

namespace Game {

REGISTER_TYPE(QuestTargetArrowGuide, "Game.QuestTargetArrowGuide", Component);

static const int kLength = ShaderProperty::Id("_Length");

void QuestTargetArrowGuide::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_lineRenderer", _lineRenderer);
  fields("_defaultReachThreshold", _defaultReachThreshold);
  fields("_defaultStartOffset", _defaultStartOffset);
  fields("_defaultEndOffset", _defaultEndOffset);
  fields("_defaultLocalScale", _defaultLocalScale);
}

void QuestTargetArrowGuide::OnCreate() {
  MonoSingleton::OnCreate();
  // A second copy leaves here and prepares nothing.
  if (!IsTheInstance()) return;
  if (!_root) _root = &Owner();
  if (!_lineRenderer) _lineRenderer = GetInChildren<LineRenderer>(true);
  if (!_lineRenderer) _lineRenderer = Owner().Add<LineRenderer>();
  _lineRenderer->SetUsesWorldSpace(true);
  if (!_lineRenderer->SharedMaterial()) _lineRenderer->SetSharedMaterial(Material::Make("Sprite"));
  _root->SetActive(false);
}

// ---- Static functions

void QuestTargetArrowGuide::PointTo(const Ref<Transform>& start, const Ref<Transform>& end,
                                    const GuideOptions& options) {
  Ref<QuestTargetArrowGuide> guide = EnsureInstance();
  if (!guide) return;  // none while the game ends
  guide->_start = start;
  guide->_end = end;
  guide->Begin(options);
  guide->_isGuiding = true;
  guide->_root->SetActive(true);
}

void QuestTargetArrowGuide::Show(const Vec3& start, const Vec3& end, const GuideOptions& options) {
  Ref<QuestTargetArrowGuide> guide = EnsureInstance();
  if (!guide) return;
  // Ends any following first, or the next OnLateUpdate would draw over the fixed line.
  guide->Stop();
  guide->Begin(options);
  guide->Draw(start, end, false);
}

void QuestTargetArrowGuide::Hide() {
  if (HasInstance()) Instance()->Stop();
}

bool QuestTargetArrowGuide::IsGuiding() { return HasInstance() && Instance()->_isGuiding; }

// ---- The line

void QuestTargetArrowGuide::Begin(const GuideOptions& options) {
  _options = options;
  // Zero and negative values both fall back to the guide's own.
  if (_options.reachThreshold <= 0) _options.reachThreshold = _defaultReachThreshold;
  if (_options.localScale <= 0) _options.localScale = _defaultLocalScale;
  // OnLateUpdate may have left the line off over a drop, and Show has no later step that would
  // turn it on again.
  _lineRenderer->SetEnabled(true);
}

void QuestTargetArrowGuide::Stop() {
  _isGuiding = false;
  _start = _end = nullptr;
  _root->SetActive(false);
}

// Also true during a jump, but a player who falls off should see no arrows in the air.
static bool IsOverGround(const Vec3& place) {
  constexpr float kHighestJump = 4;
  // The ray starts 0.1 above the place, so that feet level with the ground still find it, and ends
  // 3.9 below: ground 3 below counts, ground 5 below doesn't.
  return Physics::Raycast(place + kUp * 0.1f, -kUp, kHighestJump).has_value();
}

void QuestTargetArrowGuide::OnLateUpdate() {
  if (!_isGuiding) return;
  if (!_start || !_end) {
    // The callback is copied and the guide stopped before the call. The callback may then start a
    // new guide, which replaces _options, and that guide isn't stopped afterwards.
    BoundCall onMissing = _options.onMissing;
    Stop();
    return onMissing();
  }
  Vec3 start = _start->Position(), end = _end->Position();
  Draw(start, end, true);
  // Switches off the line and not the root, so arrival is still tested in the air.
  _lineRenderer->SetEnabled(IsOverGround(start));
  // Measured between the transforms themselves, without the offsets. With a threshold of 0.5, a
  // distance of exactly 0.5 has arrived.
  if (glm::distance(start, end) > _options.reachThreshold) return;
  BoundCall onReached = _options.onReached;
  if (_options.stopOnReach) Stop();
  onReached();  // may point to the next place
}

void QuestTargetArrowGuide::Draw(const Vec3& start, const Vec3& end, bool updateLength) {
  constexpr float kShort = 1e-4f;
  _root->SetActive(true);
  if (std::abs(GetTransform().LocalScale().x - _options.localScale) > 0.001f)
    GetTransform().SetLocalScale(Vec3(_options.localScale));

  Vec3 way = end - start;
  // Ends closer than about 0.01 give no usable direction, and normalizing a zero vector would
  // divide by zero.
  Vec3 onwards = SquaredLength(way) <= kShort ? kForward : Normalized(way);
  Vec3 side = glm::cross(kUp, onwards);
  // Straight up or down, the cross product with kUp vanishes, so another axis has to give the
  // side.
  if (SquaredLength(side) <= kShort) side = glm::cross(kForward, onwards);
  side = Normalized(side);
  Vec3 up = Normalized(glm::cross(onwards, side));

  Vec3 startOffset = _options.startOffset.value_or(_defaultStartOffset);
  Vec3 endOffset = _options.endOffset.value_or(_defaultEndOffset);
  // From (0, 0, 0) to (0, 0, 10), a start offset with z 0.5 begins the line at z 0.5, and an end
  // offset with z 1 ends it at z 9.
  Vec3 from = start + side * startOffset.x + up * startOffset.y + onwards * startOffset.z;
  Vec3 to = end + side * endOffset.x + up * endOffset.y - onwards * endOffset.z;
  // Comes after the offsets, so their heights count too: 2 and 0.5 both become 0.5.
  if (_options.useLowestY) from.y = to.y = std::min(from.y, to.y);
  _lineRenderer->SetPoints({from, to});

  if (!updateLength) return;
  float scale = std::abs(GetTransform().WorldScale().x);
  // The length is given in the guide's own scale: 10 in the world at scale 2 becomes 5. A scale
  // near zero counts as 1 to avoid the division.
  _lineRenderer->OwnMaterial()->SetFloat(kLength,
                                         glm::distance(from, to) / (scale <= kShort ? 1 : scale));
}

}  // namespace Game
