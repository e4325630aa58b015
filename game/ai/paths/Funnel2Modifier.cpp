#include "game/ai/paths/Funnel2Modifier.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/ai/paths/PathFollower.h"

#include <algorithm>

namespace
{

const engine::Registration<Funnel2Modifier> FUNNEL_2_MODIFIER("Funnel2Modifier");
const engine::Registration<FunnelManager> FUNNEL_MANAGER("FunnelManager");

constexpr int LANES = 4;
constexpr int FREE_PORTALS_AT_THE_END = 3;

} // namespace

void Funnel2Modifier::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RelativeOffset", &Funnel2Modifier::m_RelativeOffset);
}

void Funnel2Modifier::ModifyPoints(engine::Vector3& ioLeft, engine::Vector3& ioRight, int inIndex, int inLeftCount,
                                   int inRightCount)
{
	const float lane =
	    m_RelativeOffset + static_cast<float>(m_Index % LANES) * 0.25f + static_cast<float>(m_Index / LANES) * 0.125f;
	if (inIndex < inLeftCount - FREE_PORTALS_AT_THE_END)
	{
		ioLeft = engine::Lerp(ioLeft, ioRight, lane);
	}
	if (inIndex < inRightCount - FREE_PORTALS_AT_THE_END)
	{
		ioRight = engine::Lerp(ioRight, ioLeft, lane);
	}
}

void Funnel2Modifier::HandleCreated()
{
	m_Agent = GetComponent<PathFollower>();
}

void Funnel2Modifier::HandleEnabled()
{
	if (m_Agent)
	{
		FunnelManager::RegisterFunnelModifier(*this, *m_Agent);
	}
}

void Funnel2Modifier::HandleDisabled()
{
	FunnelManager::UnregisterFunnelModifier(*this);
}

void FunnelManager::RegisterFunnelModifier(Funnel2Modifier& inModifier, PathFollower& inAgent)
{
	if (m_THIS == nullptr)
	{
		engine::Log::Error("FunnelManager is not created yet!");
		return;
	}
	m_THIS->m_FunnelList.push_back({inModifier, inAgent});
}

void FunnelManager::UnregisterFunnelModifier(Funnel2Modifier& inModifier)
{
	if (m_THIS != nullptr)
	{
		std::erase_if(m_THIS->m_FunnelList,
		              [&](const FunnelHolder& inHolder) { return inHolder.m_Funnel2Modifier == &inModifier; });
	}
}

void FunnelManager::HandleEnabled()
{
	StartTask(HandleIndexUpdate(++m_TaskID));
}

void FunnelManager::HandleDisabled()
{
	++m_TaskID;
	m_FunnelList.clear();
}

engine::Task FunnelManager::HandleIndexUpdate(int inTaskID)
{
	while (inTaskID == m_TaskID)
	{
		co_await engine::Seconds(0.5);
		UpdateIndices();
	}
}

void FunnelManager::UpdateIndices()
{
	std::erase_if(m_FunnelList,
	              [](const FunnelHolder& inHolder) { return !inHolder.m_Funnel2Modifier || !inHolder.m_Agent; });
	std::stable_sort(m_FunnelList.begin(), m_FunnelList.end(), [](const FunnelHolder& inA, const FunnelHolder& inB) {
		return inA.m_Agent->Speed() < inB.m_Agent->Speed();
	});
	for (std::size_t i = 0; i < m_FunnelList.size(); ++i)
	{
		m_FunnelList[i].m_Funnel2Modifier->SetIndex(static_cast<int>(i));
	}
}
