#include "game/hud/round/UseActionHUD.h"

#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "game/hud/markers/MarkerLayout.h"
#include "game/hud/status/CrossUpdater.h"
#include "game/match/modes/GameManager.h"

namespace
{

const engine::Registration<UseActionHUD> USE_ACTION_REGISTRATION("UseActionHUD");

constexpr float BELOW_CROSSHAIR = 0.42f; // fraction of the screen height

} // namespace

void UseActionHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("UseAction", &UseActionHUD::UseAction);
	outType.Field("DrillProgress", &UseActionHUD::DrillProgress);
	outType.Field("UseActionsDrill", &UseActionHUD::UseActionsDrill);
	outType.Field("UseActionsJamm", &UseActionHUD::UseActionsJamm);
	outType.Field("UseActionsLoot", &UseActionHUD::UseActionsLoot);
	outType.Field("UseActionsThrow", &UseActionHUD::UseActionsThrow);
	outType.Field("InteractionText", &UseActionHUD::InteractionText);
}

void UseActionHUD::HandleEnabled()
{
	HUDBase::HandleEnabled();
	UseAction->SetActive(false);
	SetNone();
	StartTask(WaitForManagers());
}

engine::Task UseActionHUD::WaitForManagers()
{
	while (GameManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	RegisterEvents();
}

void UseActionHUD::RegisterEvents()
{
	Listen(GameManager::Instance()->TargetObject().OnStateChanged, &UseActionHUD::OnTargetStateChanged);
}

void UseActionHUD::OnTargetStateChanged(TargetState inState)
{
	if (inState == TargetState::Started)
	{
		StartTask(StartTargetProgress());
	}
	else
	{
		StopTargetProgress();
	}
}

engine::Task UseActionHUD::StartTargetProgress()
{
	DrillProgress->SetFillAmount(0.0f);
	UseAction->SetActive(true);
	while (GameManager::Instance() != nullptr &&
	       GameManager::Instance()->TargetObject().State() == TargetState::Started)
	{
		const TargetObjectClient& target = GameManager::Instance()->TargetObject();
		ShowKind(target.TargetKind());
		DrillProgress->SetFillAmount(target.Progress());
		MoveAside();
		co_await engine::NextFrame();
	}
}

void UseActionHUD::MoveAside()
{
	const engine::Canvas* canvas = engine::Canvas::Find(*UseAction);
	if (canvas == nullptr)
	{
		return;
	}
	const engine::Vector2 way = MarkerLayout::FindFreeOffset(*UseAction, BELOW_CROSSHAIR) / canvas->ScaleFactor();
	engine::UiRect& place = engine::UiRect::Get(*UseAction);
	place.SetAnchoredPosition(place.AnchoredPosition() + way);
	m_Aside += way;
}

void UseActionHUD::StopTargetProgress()
{
	engine::UiRect& place = engine::UiRect::Get(*UseAction);
	place.SetAnchoredPosition(place.AnchoredPosition() - m_Aside);
	m_Aside = {};
	CrossUpdater::SetHidden(false);
	UseAction->SetActive(false);
	DrillProgress->SetFillAmount(0.0f);
	SetNone();
}

void UseActionHUD::SetNone()
{
	ShowKind(TargetKind::None);
	InteractionText->SetText("");
}

void UseActionHUD::ShowKind(TargetKind inKind)
{
	// Not only set at the start, because the kind may arrive after the state.
	if (inKind == m_TargetKind && inKind != TargetKind::None)
	{
		return;
	}
	m_TargetKind = inKind;
	UseActionsDrill->Holder().SetActive(inKind == TargetKind::Drill);
	UseActionsJamm->Holder().SetActive(inKind == TargetKind::Jamm);
	UseActionsLoot->Holder().SetActive(inKind == TargetKind::Loot);
	UseActionsThrow->Holder().SetActive(inKind == TargetKind::Throw);
}
