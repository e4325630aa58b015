#pragma once

#include "engine/core/Subscriptions.h"
#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/match/heist/Drill.h"

#include <string>

namespace engine
{
class Label;
}

// Hint above a nearby drill: what its state means for the player's side.
class TrackedHintHUD final : public IndicatorHUDBase
{
public:
	// nullptr hides the hint.
	void SetTarget(Drill* inDrill);
	void SetTarget(Drill* inDrill, const engine::Vector3& inOffset);

	static void Describe(engine::TypeDescription& outType);

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	engine::Task SetHintLater();
	void HandleDrillStateChanged(Drill&) { SetHint(); }
	void SetHint();
	// Returns the text key of the police's hint for a lost safe.
	static std::string FinishedMessage();

	engine::Ref<engine::SceneObject> m_Root;
	engine::Ref<engine::Label> m_HintText;
	engine::Ref<Drill> m_Drill;
	engine::Subscriptions m_DrillSubscription;
	bool m_IsUrgent = false; // shows an urgent hint instead of the state's
};
