#pragma once

#include "engine/maths/Shapes.h"
#include "game/hud/markers/IndicatorHUDBase.h"

#include <string>
#include <vector>

namespace engine
{
class CanvasGroup;
class Label;
} // namespace engine

class BasicBrain;

// Objective marker (waypoint): an icon, the distance in metres, and an arrow at the screen border if the target is
// off-screen. Shrinks while the player looks at it, and fades if an enemy is visible there as well.
class TrackedObjectiveHUD final : public IndicatorHUDBase
{
public:
	// nullptr hides the marker.
	void SetTarget(engine::SceneObject* inTarget, const engine::Color& inColor);
	void SetTarget(engine::SceneObject* inTarget, const engine::Color& inColor, const engine::Vector3& inOffset);
	// 0 to 1.
	void SetProgress(float inPart);
	void SetLetter(const std::string& inLetter);

	// Each of these replaces the icon.
	void SetDrill() { ShowIcon(DrillIcon); }
	void SetPremiumSafe() { ShowIcon(SafePremiumIcon); }
	void SetStandardSafe() { ShowIcon(SafeStandardIcon); }
	void SetShield() { ShowIcon(ShieldIcon); }
	void SetSignal() { ShowIcon(SignalIcon); }          // where a drill can be or is being jammed
	void SetStoppedDrill() { ShowIcon(m_StoppedIcon); } // where heisters have to repair a drill

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetVan() { ShowIcon(VanIcon); }

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	void SetColors();
	void ShowIcon(const engine::Ref<engine::SceneObject>& inIcon);
	void UpdateDistance(float inDistance);
	// Moves the texts to the other side of the marker while the arrow covers their usual place.
	void PlaceTexts(bool inIsAbove);
	void UpdatePosition(const engine::Vector3& inPosition, const engine::Camera& inCamera);
	void UpdateSizeAndAlpha(const engine::Vector3& inPosition, const engine::Camera& inCamera);
	void FadeTo(float inAlpha);

	// Whether an enemy is visible near the centre of the view.
	bool CheckEnemy(const engine::SceneObject& inEye);
	static bool CheckHit(const engine::Ref<BasicBrain>& inBrain, const engine::SceneObject& inEye);

	engine::Ref<engine::Image> ThinCircle;
	engine::Ref<engine::Label> DistanceText;
	engine::Ref<engine::Label> m_LetterText;
	engine::Ref<engine::SceneObject> m_TextPlate;
	engine::Ref<engine::SceneObject> DrillIcon;
	engine::Ref<engine::SceneObject> SafePremiumIcon;
	engine::Ref<engine::SceneObject> SafeStandardIcon;
	engine::Ref<engine::SceneObject> ShieldIcon;
	engine::Ref<engine::SceneObject> SignalIcon;
	engine::Ref<engine::SceneObject> m_StoppedIcon;
	engine::Ref<engine::SceneObject> VanIcon;

	engine::Color m_ItemColor;
	int m_LastDist = -1; // displayed distance in metres
	bool m_AreTextsAbove = false;
	engine::Ref<engine::CanvasGroup> m_CanvasGroup;
	std::vector<engine::Ref<BasicBrain>> m_BasicBrains; // enemies, updated in every third check
	int m_Counter = 0;
};
