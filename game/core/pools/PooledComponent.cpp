#include "game/core/pools/PooledComponent.h"

void PooledComponent::Activate()
{
	const bool wasActivated = m_IsActivated;
	m_IsActivated = true;
	m_IsPoolManaged = true;
	if (!wasActivated)
	{
		OnActivated(*this);
	}
}

void PooledComponent::Deactivate(bool inReturnToPool)
{
	if (!m_IsActivated)
	{
		return;
	}
	m_IsActivated = false;
	if (m_IsPoolManaged && inReturnToPool)
	{
		m_ReturnToPoolDelegate(*this);
		++m_TaskID;
	}
	OnDeactivated(*this);
}

void PooledComponent::HandleStarted()
{
	if (m_IsPoolManaged)
	{
		return;
	}
	if (!m_IsActivated)
	{
		// Not managed yet, so that hiding it does not return it to its pool a second time.
		m_IsActivated = true;
		Deactivate(true);
	}
	m_IsPoolManaged = true;
}

engine::Task PooledComponent::DeactivateAfter(float inLength)
{
	const int id = ++m_TaskID;
	co_await engine::Seconds(inLength);
	if (id == m_TaskID)
	{
		Deactivate(true);
	}
}
