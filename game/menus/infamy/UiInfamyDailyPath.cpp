#include "game/menus/infamy/UiInfamyDailyPath.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"

namespace
{

const engine::Registration<UiInfamyDailyStep> UI_INFAMY_DAILY_STEP("UiInfamyDailyStep");
const engine::Registration<UiInfamyDailyPath> UI_INFAMY_DAILY_PATH("UiInfamyDailyPath");

} // namespace

void UiInfamyDailyStep::Describe(engine::TypeDescription& outType)
{
	outType.Field("FullImg", &UiInfamyDailyStep::FullImg);
	outType.Field("CompletedImg", &UiInfamyDailyStep::CompletedImg);
	outType.Field("Circle", &UiInfamyDailyStep::Circle);
}

void UiInfamyDailyStep::SetState(EInfamyStepState inState)
{
	State = inState;
	FullImg->SetActive(State == EInfamyStepState::Full);
	CompletedImg->SetActive(State == EInfamyStepState::Completed);
	m_OpenColor = m_OpenColor.value_or(Circle->Color());
	Circle->SetColor(*m_OpenColor);
	if (State == EInfamyStepState::Completed)
	{
		CompletedImg->GetComponent<engine::Image>()->SetColor(GlobalStrings::InfamyCompletedTick);
		Circle->SetColor(GlobalStrings::InfamyCompletedCircle);
	}
}

void UiInfamyDailyPath::Describe(engine::TypeDescription& outType)
{
	outType.Field("Steps", &UiInfamyDailyPath::Steps);
}

void UiInfamyDailyPath::SetupPath()
{
	using State = UiInfamyDailyStep::EInfamyStepState;
	if (PfGameData::InfamyDailyRewards.empty())
	{
		return;
	}
	for (std::size_t i = 0; i < Steps.size(); ++i)
	{
		const int step = static_cast<int>(i);
		Steps[i]->SetState(step >= PfPlayerData::DailyVictories       ? State::Empty
		                   : step < PfPlayerData::DailyVictoriesSpend ? State::Completed
		                                                              : State::Full);
	}
}
