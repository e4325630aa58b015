#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

// Base of pooled objects, which are reused instead of created and destroyed: taken from the pool, positioned and
// activated, and returned to the pool when they are deactivated.
class PooledComponentBase : public engine::Component
{
public:
	using OnValueChangedDelegate = engine::Callback<void(PooledComponentBase&)>;

	engine::Event<PooledComponentBase&> OnActivated;
	engine::Event<PooledComponentBase&> OnDeactivated;

	bool IsActivated() const { return m_IsActivated; }

	virtual void Activate() = 0;
	// Without `inReturnToPool`, the caller keeps the item.
	virtual void Deactivate(bool inReturnToPool) = 0;

protected:
	bool m_IsActivated = false;
};

// Common behaviour of all pooled items. Subclasses override `Activate` and `Deactivate` to show and hide themselves,
// and call these from there.
//
// An item's object may be inactive at first, and is then created only by the first activation. So look up other
// components when they are needed, not in HandleCreated.
class PooledComponent : public PooledComponentBase
{
public:
	using ReturnToPoolDelegate = engine::Callback<void(PooledComponent&)>;

	void SetReleaseDelegate(ReturnToPoolDelegate inDelegate) { m_ReturnToPoolDelegate = std::move(inDelegate); }
	// Whether `Deactivate` may return the item to the pool.
	void SetIsPoolManaged(bool inIsPoolManaged) { m_IsPoolManaged = inIsPoolManaged; }
	bool IsPoolManaged() const { return m_IsPoolManaged; }

	void Activate() override;
	void Deactivate(bool inReturnToPool) override;

	// Hides a preloaded item.
	void HandleStarted() override;

protected:
	// Start this task on the item itself. Only the latest one counts, and a return to the pool cancels it.
	engine::Task DeactivateAfter(float inLength);

private:
	friend class Pool;

	ReturnToPoolDelegate m_ReturnToPoolDelegate;
	int m_TaskID = 0;
	bool m_IsPoolManaged = false;
	bool m_IsStored = false; // is available in a pool
};
