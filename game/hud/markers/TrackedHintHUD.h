#pragma once

#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/match/heist/Drill.h"

#include <string>

namespace engine
{
class Label;
}

// Tells over a drill that is near what its state means for the player's side.
class TrackedHintHUD final : public IndicatorHUDBase
{
public:
	// None hides the hint.
	void SetTarget(Drill* inDrill);
	void SetTarget(Drill* inDrill, const engine::Vector3& inOffset);

	static void Describe(engine::TypeDescription& outType);

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	engine::Task SetHintLater();
	void HandleDrillStateChanged(Drill&) { SetHint(); }
	void SetHint();
	// The police's, for a safe that has been lost.
	static std::string FinishedMessage();

	engine::Ref<engine::SceneObject> m_Root;
	engine::Ref<engine::Label> m_HintText;
	engine::Ref<Drill> m_Drill;
	bool m_IsUrgent = false; // something matters more than the drill's state
};
