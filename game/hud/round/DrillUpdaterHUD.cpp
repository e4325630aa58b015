#include "game/hud/round/DrillUpdaterHUD.h"

#include "engine/core/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/defs/match/GameMode.h"
#include "game/hud/markers/TrackedHintHUD.h"
#include "game/hud/markers/TrackedObjectiveHUD.h"
#include "game/hud/round/DrillStatusHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <cmath>
#include <limits>

using GameDefs::GameMode;
namespace
{

const engine::Registration<DrillUpdaterHUD> DRILL_UPDATER_REGISTRATION("DrillUpdaterHUD");

constexpr engine::Vector3 OVER_THE_DRILL{0.0f, 0.5f, 0.0f};

// Empty without a match.
const std::vector<engine::Ref<Drill>>& ChosenDrills()
{
	static const std::vector<engine::Ref<Drill>> none;
	const GameModeBase* mode = GameManager::CurrentGameMode();
	return mode != nullptr ? mode->ChosenDrills() : none;
}

} // namespace

void DrillUpdaterHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("DrillPremium", &DrillUpdaterHUD::DrillPremium);
	outType.Field("Drill1", &DrillUpdaterHUD::Drill1);
	outType.Field("Drill2", &DrillUpdaterHUD::Drill2);
	outType.Field("TrackedObjectivePremium", &DrillUpdaterHUD::TrackedObjectivePremium);
	outType.Field("TrackedObjective1", &DrillUpdaterHUD::TrackedObjective1);
	outType.Field("TrackedObjective2", &DrillUpdaterHUD::TrackedObjective2);
	outType.Field("m_TrackedHintHUD", &DrillUpdaterHUD::m_TrackedHintHUD);
}

void DrillUpdaterHUD::HandleStarted()
{
	DrillPremium->TrackedObjective = TrackedObjectivePremium;
	Drill1->TrackedObjective = TrackedObjective1;
	Drill2->TrackedObjective = TrackedObjective2;
	if (GameMode::IsTutorial())
	{
		DrillPremium->HideLetter();
		Drill1->HideLetter();
		// The tutorial has only one safe, so its panel is centred.
		engine::UiRect& place = engine::UiRect::Get(Drill2->Holder());
		place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
		place.SetPivot({0.5f, 0.5f});
		place.SetAnchoredPosition({});
	}
	else
	{
		DrillPremium->SetLetter("A");
		Drill1->SetLetter("B");
		Drill2->SetLetter("C");
	}
	StartTask(SetUpDrillsForHints());
}

// --- Panels ---

void DrillUpdaterHUD::OnDrillProgress()
{
	if (GameMode::IsTutorial())
	{
		UpdateDrill(0, *Drill2);
		return;
	}
	UpdateDrill(0, *DrillPremium);
	UpdateDrill(1, *Drill1);
	UpdateDrill(2, *Drill2);
}

void DrillUpdaterHUD::UpdateDrill(std::size_t inIndex, DrillStatusHUD& outPanel) const
{
	const std::vector<engine::Ref<Drill>>& drills = ChosenDrills();
	if (inIndex >= drills.size())
	{
		outPanel.UpdateDrill(nullptr, false);
		return;
	}
	outPanel.UpdateDrill(outPanel.Holder().IsActive() ? drills[inIndex].Get() : nullptr, m_IsECMJammed);
}

// --- Hint ---

engine::Task DrillUpdaterHUD::SetUpDrillsForHints()
{
	while (ChosenDrills().empty())
	{
		m_TrackedHintHUD->SetTarget(nullptr);
		co_await engine::NextFrame();
	}
	for (const engine::Ref<Drill>& drill : ChosenDrills())
	{
		drill->OnRangeChange.Add(this, &DrillUpdaterHUD::OnRangeChange);
		drill->OnDrillStateChanged.Add(this, &DrillUpdaterHUD::OnDrillStateChanged);
	}
}

void DrillUpdaterHUD::OnRangeChange(Drill& inDrill, bool inIsInRange)
{
	if (inIsInRange)
	{
		m_TrackedHintHUD->SetTarget(&inDrill, OVER_THE_DRILL);
	}
}

void DrillUpdaterHUD::OnDrillStateChanged(Drill& inDrill)
{
	if (inDrill.State() == Drill::DrillState::Disabled)
	{
		inDrill.OnRangeChange.Remove(this, &DrillUpdaterHUD::OnRangeChange);
	}
}

void DrillUpdaterHUD::UpdateDrillHint()
{
	const std::vector<engine::Ref<Drill>>& drills = ChosenDrills();
	if (drills.empty())
	{
		m_TrackedHintHUD->SetTarget(nullptr);
		return;
	}
	const engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	if (eyes == nullptr)
	{
		return;
	}
	// Compares whole metres, so that the hint doesn't jump between two drills at about the same distance.
	Drill* nearest = nullptr;
	float least = std::numeric_limits<float>::max();
	for (const engine::Ref<Drill>& drill : drills)
	{
		const float distance = std::trunc(engine::Distance(drill->Holder().Position(), eyes->Holder().Position()));
		if (distance < least)
		{
			least = distance;
			nearest = drill.Get();
		}
	}
	if (nearest != m_HintDrill.Get())
	{
		m_HintDrill = nearest;
		m_TrackedHintHUD->SetTarget(nearest, OVER_THE_DRILL);
	}
}
