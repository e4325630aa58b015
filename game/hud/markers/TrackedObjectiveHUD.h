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

// Shows where something is that the match is about: a sign with the way to it in metres, and an arrow from the border
// when it is out of sight. It draws back from the middle of the view, most of all before an enemy.
class TrackedObjectiveHUD final : public IndicatorHUDBase
{
public:
	// None switches the mark off.
	void SetTarget(engine::SceneObject* inTarget, const engine::Color& inColor);
	void SetTarget(engine::SceneObject* inTarget, const engine::Color& inColor, const engine::Vector3& inOffset);
	// 0..1
	void SetProgress(float inPart);
	void SetLetter(const std::string& inLetter);

	// One sign at a time.
	void SetDrill() { ShowIcon(DrillIcon); }
	void SetPremiumSafe() { ShowIcon(SafePremiumIcon); }
	void SetStandardSafe() { ShowIcon(SafeStandardIcon); }
	void SetShield() { ShowIcon(ShieldIcon); }
	void SetSignal() { ShowIcon(SignalIcon); }          // where a drill is to be jammed, or just being
	void SetStoppedDrill() { ShowIcon(m_StoppedIcon); } // where heisters have to mend one
	void SetVan() { ShowIcon(VanIcon); }

	static void Describe(engine::TypeDescription& outType);

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	void SetColors();
	void ShowIcon(const engine::Ref<engine::SceneObject>& inIcon);
	void UpdateDistance(float inDistance);
	// On the other side of the mark while the arrow is where it usually stands.
	void PlaceDistance(bool inIsAbove);
	void UpdatePosition(const engine::Vector3& inPosition, const engine::Camera& inCamera);
	void UpdateSizeAndAlpha(const engine::Vector3& inPosition, const engine::Camera& inCamera);
	void FadeTo(float inAlpha);

	// Whether an enemy stands in plain sight near the middle of the view.
	bool CheckEnemy(const engine::SceneObject& inEye);
	static bool CheckHit(const engine::Ref<BasicBrain>& inBrain, const engine::SceneObject& inEye);

	engine::Ref<engine::Image> ThinCircle;
	engine::Ref<engine::Label> DistanceText;
	engine::Ref<engine::Label> m_LetterText;
	engine::Ref<engine::SceneObject> DrillIcon;
	engine::Ref<engine::SceneObject> SafePremiumIcon;
	engine::Ref<engine::SceneObject> SafeStandardIcon;
	engine::Ref<engine::SceneObject> ShieldIcon;
	engine::Ref<engine::SceneObject> SignalIcon;
	engine::Ref<engine::SceneObject> m_StoppedIcon;
	engine::Ref<engine::SceneObject> VanIcon;

	engine::Color m_ItemColor;
	int m_LastDist = -1; // metres, as written
	bool m_IsDistanceAbove = false;
	engine::Ref<engine::CanvasGroup> m_CanvasGroup;
	std::vector<engine::Ref<BasicBrain>> m_BasicBrains; // enemies, looked up in every third check
	int m_Counter = 0;
};
