#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Something that is used again and again instead of being made and destroyed. It lies in its pool, gets placed and
// activated, and comes back when it is deactivated.
class PooledComponentBase : public engine::Component
{
public:
	using OnValueChangedDelegate = engine::Callback<void(PooledComponentBase&)>;

	engine::Event<PooledComponentBase&> OnActivated;
	engine::Event<PooledComponentBase&> OnDeactivated;

	bool IsActivated() const { return m_IsActivated; }

	virtual void Activate() = 0;
	// Without the return the item stays with whoever holds it.
	virtual void Deactivate(bool inReturnToPool) = 0;

protected:
	bool m_IsActivated = false;
};

// What every pooled kind does alike. A kind overrides `Activate` and `Deactivate` to show and hide itself and calls
// the ones here from them.
//
// An item may be switched off as a whole from the start, and is then created only by its first activation: what a
// kind finds on its object, it looks for when it needs it.
class PooledComponent : public PooledComponentBase
{
public:
	using ReturnToPoolDelegate = engine::Callback<void(PooledComponent&)>;

	void SetReleaseDelegate(ReturnToPoolDelegate inDelegate) { m_ReturnToPoolDelegate = std::move(inDelegate); }
	// Whether a deactivation may return the item.
	void SetIsPoolManaged(bool inIsPoolManaged) { m_IsPoolManaged = inIsPoolManaged; }
	bool IsPoolManaged() const { return m_IsPoolManaged; }

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	// Hides an item that was made ahead.
	void HandleStarted() override;

protected:
	// To be started on the item itself. The latest one counts, and a return in between ends it.
	engine::Task DeactivateAfter(float inLength);

private:
	friend class Pool;

	ReturnToPoolDelegate m_ReturnToPoolDelegate;
	int m_TaskID = 0;
	bool m_IsPoolManaged = false;
	bool m_IsStored = false; // lies in a pool
};
