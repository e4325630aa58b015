#include "game/ai/framework/BrainTree.h"

#include <utility>

namespace BrainTree
{

void BehaviorLeaf::OnActivate()
{
	if (!m_IsEnabled)
	{
		m_IsEnabled = true;
		m_ClientBehavior->OnActivate();
	}
}

void BehaviorLeaf::OnDeactivate()
{
	if (m_IsEnabled)
	{
		m_IsEnabled = false;
		m_ClientBehavior->OnDeactivate();
	}
}

void BehaviorLeaf::OnTick(float inBrainDeltaTime)
{
	if (m_IsEnabled)
	{
		m_ClientBehavior->OnTick(inBrainDeltaTime);
	}
}

void Desire::OnCreate()
{
	m_ClientDesire->OnCreate();
	m_Behavior->OnCreate();
}

void Desire::OnActivate()
{
	if (m_State == DesireState::Disabled)
	{
		m_ClientDesire->OnActivate();
		m_State = DesireState::Enabled;
	}
}

void Desire::OnDeactivate()
{
	if (m_State != DesireState::Disabled)
	{
		// The desire gets OnDeactivate before OnDesireLost.
		m_ClientDesire->OnDeactivate();
		OnDesireLost();
		m_State = DesireState::Disabled;
	}
}

void Desire::OnDestroy()
{
	m_Behavior->OnDestroy();
	m_ClientDesire->OnDestroy();
}

void Desire::OnDesireWin()
{
	if (m_State != DesireState::Running)
	{
		m_ClientDesire->OnDesireWin();
		m_Behavior->OnActivate();
		m_State = DesireState::Running;
	}
}

void Desire::OnDesireLost()
{
	if (m_State == DesireState::Running)
	{
		m_Behavior->OnDeactivate();
		m_ClientDesire->OnDesireLost();
		m_State = DesireState::Enabled;
	}
}

void Desire::OnTick(float inBrainDeltaTime)
{
	if (m_State != DesireState::Disabled)
	{
		m_ClientDesire->OnTick(inBrainDeltaTime);
	}
}

void Desire::OnTickBehavior(float inBrainDeltaTime)
{
	if (m_State == DesireState::Running)
	{
		m_Behavior->OnTick(inBrainDeltaTime);
	}
}

void Desire::AppendDecisions(std::string& ioText) const
{
	ioText += m_Name;
	m_Behavior->AppendDecisions(ioText);
}

void BehaviorWithDesires::OnCreate()
{
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnCreate();
	}
}

void BehaviorWithDesires::OnActivate()
{
	if (m_IsEnabled)
	{
		return;
	}
	m_IsEnabled = true;
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnActivate();
	}
}

void BehaviorWithDesires::OnDeactivate()
{
	if (!m_IsEnabled)
	{
		return;
	}
	m_IsEnabled = false;
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnDeactivate();
	}
}

void BehaviorWithDesires::OnDestroy()
{
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnDestroy();
	}
}

void BehaviorWithDesires::AppendDecisions(std::string& ioText) const
{
	const char* separator = " (";
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		if (desire->State() == DesireState::Running)
		{
			ioText += std::exchange(separator, ", ");
			desire->AppendDecisions(ioText);
		}
	}
	ioText += *separator == ',' ? ")" : "";
}

void BehaviorWithDesires::TickDesires(float inBrainDeltaTime)
{
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnTick(inBrainDeltaTime);
	}
}

void BehaviorWithDesires::DoLateTick(float inBrainDeltaTime)
{
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		desire->OnTickBehavior(inBrainDeltaTime);
	}
}

void BehaviorSelector::OnActivate()
{
	m_ActiveDesire = nullptr;
	BehaviorWithDesires::OnActivate();
}

void BehaviorSelector::OnDeactivate()
{
	DisableActiveDesire();
	BehaviorWithDesires::OnDeactivate();
}

void BehaviorSelector::DisableActiveDesire()
{
	if (m_ActiveDesire != nullptr)
	{
		m_ActiveDesire->OnDesireLost();
		m_ActiveDesire = nullptr;
	}
}

void BehaviorSelector::OnTick(float inBrainDeltaTime)
{
	if (!m_IsEnabled)
	{
		return;
	}
	TickDesires(inBrainDeltaTime);
	if (m_Desires.empty())
	{
		return;
	}
	SortDesires(0, static_cast<int>(m_Desires.size()) - 1);
	Desire* const first = m_Desires.front().get();
	if (first != m_ActiveDesire)
	{
		DisableActiveDesire();
		m_ActiveDesire = first->GetDesireAmount() > 0 ? first : nullptr;
	}
	if (m_ActiveDesire != nullptr && m_ActiveDesire->State() == DesireState::Enabled)
	{
		m_ActiveDesire->OnDesireWin();
	}
	DoLateTick(inBrainDeltaTime);
}

// Quicksort, strongest first. It is unstable, and must be: the order of equal desires decides which of them runs, and
// this algorithm swaps them.
void BehaviorSelector::SortDesires(int inLow, int inHigh)
{
	if (inLow >= inHigh)
	{
		return;
	}
	const auto amount = [this](int inIndex) { return m_Desires[static_cast<std::size_t>(inIndex)]->GetDesireAmount(); };
	const int pivot = amount(inLow + (inHigh - inLow) / 2);
	int i = inLow;
	int j = inHigh;
	while (i <= j)
	{
		while (i < inHigh && amount(i) > pivot)
		{
			++i;
		}
		while (j > inLow && pivot > amount(j))
		{
			--j;
		}
		if (i <= j)
		{
			std::swap(m_Desires[static_cast<std::size_t>(i)], m_Desires[static_cast<std::size_t>(j)]);
			++i;
			--j;
		}
	}
	SortDesires(inLow, j);
	SortDesires(i, inHigh);
}

void BehaviorParallel::OnTick(float inBrainDeltaTime)
{
	if (!m_IsEnabled)
	{
		return;
	}
	TickDesires(inBrainDeltaTime);
	for (const std::unique_ptr<Desire>& desire : m_Desires)
	{
		const int amount = desire->GetDesireAmount();
		if (amount > 0 && desire->State() == DesireState::Enabled)
		{
			desire->OnDesireWin();
		}
		else if (amount <= 0)
		{
			desire->OnDesireLost();
		}
	}
	DoLateTick(inBrainDeltaTime);
}

} // namespace BrainTree
