#include "game/ai/framework/TripMineBrain_Component.h"

#include "engine/core/Fields.h"

namespace
{

const engine::Registration<TripMineBrain_Component> TRIP_MINE_BRAIN_COMPONENT("TripMineBrain_Component");

constexpr float SECONDS_TO_ARM = 4.0f;

} // namespace

void TripMineBrain_Component::HandleEnabled()
{
	StartTask(RegisterBrain(++m_TaskID));
}

void TripMineBrain_Component::HandleDisabled()
{
	++m_TaskID;
	if (m_IsRegistered)
	{
		HumanBrain_Component::HandleDisabled();
	}
	m_IsRegistered = false;
}

engine::Task TripMineBrain_Component::RegisterBrain(int inTaskID)
{
	co_await engine::Seconds(SECONDS_TO_ARM);
	if (inTaskID == m_TaskID)
	{
		m_IsRegistered = true;
		HumanBrain_Component::HandleEnabled();
	}
}
