/*
 * Keeps a waypoint marker on its target. The setters choose target, colour, icon, letter and
 * progress, and each IconUpdate then refreshes the distance, the place on the screen with its
 * arrow, and finally size and opacity. Looking towards the target shrinks the marker, an enemy
 * near the centre of the view then makes it half transparent, and standing right before the target
 * hides it. The enemy list is kept between updates, because it is looked up less often than it is
 * tested.
 */
#include "game/hud/markers/TrackedObjectiveHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/records/BaseMemory.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"
#include "game/hud/markers/MarkerLayout.h"
#include "game/menus/format/MenuTexts.h"
#include "game/net/entities/combat/NetBody.h"

#include <algorithm>
#include <cmath>

using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace
{

const engine::Registration<TrackedObjectiveHUD> TRACKED_OBJECTIVE_HUD_REGISTRATION("TrackedObjectiveHUD");

// The player looks at the marker if the cosine of the angle is greater than this.
constexpr float LOOKED_AT = 0.9f;
constexpr float MIN_MARK_SCALE = 0.55f;
constexpr float MIN_TEXT_SCALE = 0.8f; // keeps the text readable
constexpr float MIN_MARK_ALPHA = 0.5f;
constexpr float HIDE_DISTANCE = 2.6f; // metres; nearer, the drill's own display is enough
constexpr float ARROW_WIDTH = 0.6f;   // down / aside, from which it covers the texts
// Shrinking from 1 to 0.55 takes about 0.38 seconds at this speed.
constexpr float SCALE_PER_SECOND = 1.2f;
constexpr float ALPHA_PER_SECOND = 1.8f;

constexpr float ENEMY_DISTANCE = 20.0f;
// About 20 degrees from the centre, so narrower than LOOKED_AT with its 26 degrees.
constexpr float ENEMY_IN_VIEW = 0.94f; // also a cosine
constexpr Vector3 HEAD_HEIGHT{0.0f, 1.4f, 0.0f};
constexpr int CHECKS_PER_LOOK_UP = 3;

} // namespace

void TrackedObjectiveHUD::Describe(engine::TypeDescription& outType)
{
	// Adds the fields of the base class first; m_CanvasGroup is not described, which is why
	// UpdateSizeAndAlpha looks it up itself.
	IndicatorHUDBase::Describe(outType);
	outType.Field("ThinCircle", &TrackedObjectiveHUD::ThinCircle);
	outType.Field("DistanceText", &TrackedObjectiveHUD::DistanceText);
	outType.Field("m_LetterText", &TrackedObjectiveHUD::m_LetterText);
	outType.Field("m_TextPlate", &TrackedObjectiveHUD::m_TextPlate);
	outType.Field("DrillIcon", &TrackedObjectiveHUD::DrillIcon);
	outType.Field("SafePremiumIcon", &TrackedObjectiveHUD::SafePremiumIcon);
	outType.Field("SafeStandardIcon", &TrackedObjectiveHUD::SafeStandardIcon);
	outType.Field("ShieldIcon", &TrackedObjectiveHUD::ShieldIcon);
	outType.Field("SignalIcon", &TrackedObjectiveHUD::SignalIcon);
	outType.Field("m_StoppedIcon", &TrackedObjectiveHUD::m_StoppedIcon);
	outType.Field("VanIcon", &TrackedObjectiveHUD::VanIcon);
}

// --- Content ---

void TrackedObjectiveHUD::SetTarget(SceneObject* inTarget, const engine::Color& inColor)
{
	m_ItemColor = inColor;
	SetColors();
	SetTrackedTransform(inTarget);
}

void TrackedObjectiveHUD::SetTarget(SceneObject* inTarget, const engine::Color& inColor, const Vector3& inOffset)
{
	SetTarget(inTarget, inColor);
	SetOffset(inOffset);
}

void TrackedObjectiveHUD::SetColors()
{
	for (const engine::Ref<engine::Label>& text : {DistanceText, m_LetterText})
	{
		text->SetColor(m_ItemColor);
	}
	for (const engine::Ref<engine::Image>& image : {ThinCircle, m_Arrow})
	{
		image->SetColor(m_ItemColor);
	}
	// The other icons have their own colours.
	for (const engine::Ref<SceneObject>& icon : {DrillIcon, SafePremiumIcon, SafeStandardIcon, ShieldIcon})
	{
		icon->GetComponent<engine::Image>()->SetColor(m_ItemColor);
	}
}

void TrackedObjectiveHUD::SetProgress(float inPart)
{
	// Hands the value on unchanged, so the caller has to keep it in the range.
	ThinCircle->SetFillAmount(inPart);
}

void TrackedObjectiveHUD::SetLetter(const std::string& inLetter)
{
	m_LetterText->SetText(inLetter);
	// Nothing in this class hides the letter again, not even an empty text.
	m_LetterText->Holder().SetActive(true);
}

void TrackedObjectiveHUD::ShowIcon(const engine::Ref<SceneObject>& inIcon)
{
	for (const engine::Ref<SceneObject>& icon :
	     {DrillIcon, SafePremiumIcon, SafeStandardIcon, ShieldIcon, SignalIcon, m_StoppedIcon, VanIcon})
	{
		// Activates the given icon and deactivates the others in the list, so a new icon field has
		// to be added there too, or it would stay visible beside the next one.
		icon->SetActive(icon == inIcon);
	}
}

// --- Update ---

void TrackedObjectiveHUD::IconUpdate(const Vector3& inPosition, const engine::Camera& inCamera)
{
	UpdateDistance(Distance(inPosition, inCamera.Holder().Position()));
	UpdatePosition(inPosition, inCamera);
	UpdateSizeAndAlpha(inPosition, inCamera);
}

void TrackedObjectiveHUD::UpdateDistance(float inDistance)
{
	const int metres = static_cast<int>(inDistance);
	// Builds the text only when the whole number changes: 12.9 and 12.1 metres both show 12. The
	// initial -1 makes the first update write it, since a distance is never negative.
	if (metres != m_LastDist)
	{
		m_LastDist = metres;
		DistanceText->SetText(NewMenus::Utils::GetText("HUD_TRACKER_OBJECT_DISTANCE", std::to_string(metres)));
	}
}

void TrackedObjectiveHUD::PlaceTexts(bool inIsAbove)
{
	// Must act only on a change, because the position is mirrored from its current value: with a
	// height of 100, a Y of -10 becomes 110, and the next flip gives -10 again. Doing this in each
	// update would make the texts jump to and fro.
	if (inIsAbove != m_AreTextsAbove)
	{
		m_AreTextsAbove = inIsAbove;
		engine::UiRect& plate = engine::UiRect::Get(*m_TextPlate);
		const float height = engine::UiRect::Get(Holder()).Size().Y;
		plate.SetPivot({0.5f, inIsAbove ? 0.0f : 1.0f}); // its scale changes
		plate.SetAnchoredPosition({plate.AnchoredPosition().X, height - plate.AnchoredPosition().Y});
	}
}

void TrackedObjectiveHUD::UpdatePosition(const Vector3& inPosition, const engine::Camera& inCamera)
{
	const Vector3 point = WorldToScreen(inCamera, inPosition);
	// A target behind the camera can still project into the free area, hence the test of Z.
	const bool isInSight = point.Z >= 0.0f && MarkerLayout::FreeArea().Contains({point.X, point.Y});
	m_Arrow->Holder().SetActive(!isInSight);
	// Direction from the centre of the screen to the target. The projection of a point behind the
	// camera is mirrored, so the sign is turned round to let the arrow point the right way.
	const Vector2 way = (Vector2{point.X, point.Y} - ScreenSize() * 0.5f) * (point.Z < 0.0f ? -1.0f : 1.0f);
	if (!isInSight)
	{
		RotateArrow(way);
	}
	// The texts move up only if the arrow points down steeply enough: for a way of (100, -70), 70
	// is greater than 60 and they move; for (100, -50) they stay.
	PlaceTexts(!isInSight && -way.Y > std::abs(way.X) * ARROW_WIDTH);
	const Vector2 place = ClampScreenVector(point);
	MoveToScreen(isInSight ? MarkerLayout::PlaceVisibleMarker(*this, place)
	                       : MarkerLayout::PlaceOffScreenMarker(*this, place));
}

void TrackedObjectiveHUD::UpdateSizeAndAlpha(const Vector3& inPosition, const engine::Camera& inCamera)
{
	const SceneObject& eye = inCamera.Holder();
	// Has to be set before FadeTo, which uses it without a check.
	if (!m_CanvasGroup)
	{
		m_CanvasGroup = GetComponent<engine::CanvasGroup>();
	}
	const float looked = Dot(eye.Forward(), (inPosition - eye.Position()).Normalized());
	const bool isLookedAt = looked > LOOKED_AT;
	const float step = SCALE_PER_SECOND * engine::Time::Delta();
	const float scale = Holder().LocalScale().X;
	// Moves towards the limit by one step per update and stops exactly there, so the comparison
	// below ends the work once the size is reached.
	const float wanted = isLookedAt ? std::max(scale - step, MIN_MARK_SCALE) : std::min(scale + step, 1.0f);
	if (wanted != scale)
	{
		Holder().SetLocalScale({wanted, wanted, 1.0f});
		// Compensates for the marker's own scale: at 0.55 the plate gets about 1.45, which
		// together gives 0.8. From 0.8 upwards the factor is 1 and the texts shrink with the
		// marker.
		const float text = std::max(MIN_TEXT_SCALE / wanted, 1.0f);
		m_TextPlate->SetLocalScale({text, text, 1.0f});
	}
	// Ignores the height on the screen: the target is on the ground, below the view of a player who reads the drill's
	// display.
	const Vector3 point = WorldToScreen(inCamera, inPosition);
	const bool isAhead = point.Z > 0.0f && point.X > 0.0f && point.X < ScreenSize().X;
	const bool isRightBefore = isAhead && Distance(inPosition, eye.Position()) < HIDE_DISTANCE;
	// Being right before the target wins over the enemy test. CheckEnemy runs only while the
	// player looks at the marker from farther away, so its counter stands still at other times.
	FadeTo(isRightBefore ? 0.0f : isLookedAt && CheckEnemy(eye) ? MIN_MARK_ALPHA : 1.0f);
}

void TrackedObjectiveHUD::FadeTo(float inAlpha)
{
	const float step = ALPHA_PER_SECOND * engine::Time::Delta();
	const float alpha = m_CanvasGroup->Alpha();
	// Limits the change to one step in either direction without overshooting: at 0.02 seconds per
	// frame, fading from 1 to 0.5 starts with 0.964.
	m_CanvasGroup->SetAlpha(std::clamp(inAlpha, alpha - step, alpha + step));
}

// --- Enemies ---

bool TrackedObjectiveHUD::CheckEnemy(const SceneObject& inEye)
{
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const TeamAIManager* all = TeamAIManager_Component::Instance();
	// The first check looks the enemies up, then the fourth, the seventh and so on. The counter
	// advances even without a player or manager; the previous list then stays in use.
	if (m_Counter++ % CHECKS_PER_LOOK_UP == 0 && player != nullptr && all != nullptr)
	{
		static std::vector<BasicBrain*> enemies; // static to reuse its memory
		enemies.clear();
		all->GetMyEnemies(NetStateUtils::GetAISide(player->MultiplayerTeam()), enemies);
		// Kept as Refs because the list is used in later updates as well; CheckHit tests each one
		// again.
		m_BasicBrains.assign(enemies.begin(), enemies.end());
	}
	return std::any_of(m_BasicBrains.begin(), m_BasicBrains.end(),
	                   [&](const engine::Ref<BasicBrain>& inBrain) { return CheckHit(inBrain, inEye); });
}

bool TrackedObjectiveHUD::CheckHit(const engine::Ref<BasicBrain>& inBrain, const SceneObject& inEye)
{
	const SceneObject* root = inBrain ? inBrain->Memory().RootTransform.Get() : nullptr;
	if (root == nullptr || !inBrain->IsAlive())
	{
		return false;
	}
	const Vector3 way = root->Position() - inEye.Position();
	const float distance = way.Length();
	// The angle is measured to the root, but the ray aims 1.4 metres above it, so low cover does
	// not hide an enemy whose head shows. The cheap tests come first, and the ray is cast only if
	// both succeed.
	return distance <= ENEMY_DISTANCE && Dot(inEye.Forward(), way.Normalized()) >= ENEMY_IN_VIEW &&
	       !engine::PhysicsWorld::Raycast({inEye.Position(), way + HEAD_HEIGHT}, distance, Physics::StaticObjects);
}
