#include "game/match/heist/DrillProgressUpdater.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/match/heist/Drill.h"

#include <cmath>

namespace
{

const engine::Registration<DrillProgressUpdater> DRILL_PROGRESS_UPDATER_REGISTRATION("DrillProgressUpdater");

const engine::PropertyId EMISSION("_Emission");
constexpr engine::Color WORKING{1.0f, 243.0f / 255.0f, 81.0f / 255.0f, 1.0f};
constexpr engine::Color STOPPED{1.0f, 0.0f, 0.0f, 1.0f};

} // namespace

void DrillProgressUpdater::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Text", &DrillProgressUpdater::m_Text);
	outType.Field("m_ProgressBar", &DrillProgressUpdater::m_ProgressBar);
	outType.Field("m_Renderer", &DrillProgressUpdater::m_Renderer);
	outType.Field("m_Drilling", &DrillProgressUpdater::m_Drilling);
	outType.Field("m_Jammed", &DrillProgressUpdater::m_Jammed);
}

void DrillProgressUpdater::HandleCreated()
{
	m_ProgressBar->SetKind(engine::ImageKind::Filled);
	m_ProgressBar->SetFill(engine::ImageFill::Horizontal);
	m_Drill = GetComponentInParents<Drill>();
}

void DrillProgressUpdater::HandleEnabled()
{
	Listen(m_Drill->OnDrillStateChanged, &DrillProgressUpdater::HandleDrillStateChanged);
	// The display is inactive until the drill is shown, and may have missed the change of state.
	HandleDrillStateChanged(*m_Drill);
}

void DrillProgressUpdater::HandleDisabled()
{
	++m_TaskID;
}

void DrillProgressUpdater::HandleDrillStateChanged(Drill& inDrill)
{
	using DrillState = Drill::DrillState;
	++m_TaskID;
	switch (inDrill.State())
	{
	case DrillState::Drilling:
		StartTask(Follow(m_TaskID));
		break;
	case DrillState::Finished:
		Show(1.0f);
		break;
	case DrillState::Jammed:
	case DrillState::Jamming:
	case DrillState::Placing:
		StartTask(ShowStandstill(m_TaskID));
		ShowWorking(false);
		return;
	case DrillState::Initialize:
	case DrillState::Waiting:
	case DrillState::Disabled:
		Show(0.0f);
		break;
	}
	ShowWorking(true);
}

engine::Task DrillProgressUpdater::Follow(int inTaskId)
{
	while (inTaskId == m_TaskID && m_Drill)
	{
		Show(m_Drill->NormalizedTime());
		co_await engine::NextFrame();
	}
}

engine::Task DrillProgressUpdater::ShowStandstill(int inTaskId)
{
	// Late joiners receive the state before the progress.
	co_await engine::NextFrame();
	if (inTaskId == m_TaskID && m_Drill)
	{
		Show(m_Drill->NormalizedTime());
	}
}

void DrillProgressUpdater::Show(float inProgress)
{
	const bool isVisible = inProgress != 0.0f;
	m_Text->Holder().SetActive(isVisible);
	m_ProgressBar->Holder().SetActive(isVisible);
	// Rounds half to even.
	m_Text->SetText(std::to_string(std::lrint(inProgress * 100.0f)) + " %");
	m_ProgressBar->SetFillAmount(inProgress);
}

void DrillProgressUpdater::ShowWorking(bool inIsWorking)
{
	if (m_Renderer)
	{
		for (const std::shared_ptr<engine::Material>& material : m_Renderer->MaterialInstances())
		{
			if (material != nullptr)
			{
				material->SetTexture(EMISSION, inIsWorking ? m_Drilling : m_Jammed);
			}
		}
	}
	m_ProgressBar->SetColor(inIsWorking ? WORKING : STOPPED);
}
