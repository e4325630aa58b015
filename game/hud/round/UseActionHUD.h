#pragma once

#include "engine/maths/Vector.h"
#include "game/hud/status/HUDBase.h"
#include "game/match/interaction/TargetKind.h"

namespace engine
{
class Image;
class Label;
} // namespace engine

// How far the player has come with what he holds the use action at.
class UseActionHUD final : public HUDBase
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	void InitCurrentClientPlayerGameData() override {}

private:
	engine::Task WaitForManagers();
	void RegisterEvents(bool inListens);
	void OnTargetStateChanged(TargetState inState);
	engine::Task StartTargetProgress();
	void StopTargetProgress();
	// Leaves what the drill shows free. Where it has gone it stays, or it would follow each turn of his head.
	void MakeWay();
	void SetNone();
	// What it is that he does, by a sign. The thing itself says it in words.
	void ShowKind(TargetKind inKind);

	engine::Ref<engine::SceneObject> UseAction;
	engine::Ref<engine::Image> DrillProgress; // a ring by its fill
	engine::Ref<engine::Image> UseActionsDrill;
	engine::Ref<engine::Image> UseActionsJamm;
	engine::Ref<engine::Image> UseActionsLoot;
	engine::Ref<engine::Image> UseActionsThrow;
	engine::Ref<engine::Label> InteractionText;
	TargetKind m_TargetKind = TargetKind::None;
	engine::Vector2 m_Aside; // canvas units
};
