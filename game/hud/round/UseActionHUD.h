#pragma once

#include "engine/maths/Vector.h"
#include "game/hud/status/HUDBase.h"
#include "game/match/interaction/TargetKind.h"

namespace engine
{
class Image;
class Label;
} // namespace engine

// Progress of an interaction while the player holds the use key.
class UseActionHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task WaitForManagers();
	void RegisterEvents();
	void OnTargetStateChanged(TargetState inState);
	engine::Task StartTargetProgress();
	void StopTargetProgress();
	// Moves aside so that the drill's own display stays visible. It stays there until the interaction ends; otherwise
	// it would follow each turn of the player's head.
	void MoveAside();
	void SetNone();
	// Shows the icon for the kind of interaction. The object itself displays the text.
	void ShowKind(TargetKind inKind);

	engine::Ref<engine::SceneObject> UseAction;
	engine::Ref<engine::Image> DrillProgress; // a ring that fills
	engine::Ref<engine::Image> UseActionsDrill;
	engine::Ref<engine::Image> UseActionsJamm;
	engine::Ref<engine::Image> UseActionsLoot;
	engine::Ref<engine::Image> UseActionsThrow;
	engine::Ref<engine::Label> InteractionText;
	TargetKind m_TargetKind = TargetKind::None;
	engine::Vector2 m_Aside; // displacement in canvas units
};
