#pragma once

#include "engine/core/Event.h"
#include "engine/core/TypeNames.h"
#include "engine/maths/Vector.h"
#include "game/ai/framework/Nodes.h"

#include <stdexcept>
#include <utility>

// Blackboard: the values by which a brain and its body communicate. Nodes write requests, and the body reports its
// state. Each value has listeners. One node at a time can lock a value, so that two nodes never write it in the same
// tick.

namespace Blackboard
{

template <class T>
bool IsSame(const T& inA, const T& inB)
{
	return inA == inB;
}
// Exact, unlike operator==, so that small changes count.
inline bool IsSame(const engine::Vector3& inA, const engine::Vector3& inB)
{
	return inA.X == inB.X && inA.Y == inB.Y && inA.Z == inB.Z;
}

} // namespace Blackboard

// Read access to a value.
template <class T>
class ResourceRead
{
public:
	engine::Event<T> OnValueChanged;

	ResourceRead() = default;
	ResourceRead(const ResourceRead&) = delete;
	ResourceRead& operator=(const ResourceRead&) = delete;

	const T& GetValue() const { return m_Value; }
	// Raises the event although the value hasn't changed.
	void ForceUpdate() { OnValueChanged(m_Value); }

protected:
	void Store(T inValue) { m_Value = std::move(inValue); }

private:
	T m_Value{};
};

// A value that nodes write under a lock. All locks of a body are released before each tick of its brain.
template <class T>
class Resource : public ResourceRead<T>
{
public:
	bool IsLocked() const { return m_LockedBy != nullptr; }
	bool IsLockedBy(const INode* inLockedBy) const { return m_LockedBy == inLockedBy; }

	bool TryToLock(const INode* inOwner)
	{
		if (m_LockedBy == nullptr)
		{
			m_LockedBy = inOwner;
		}
		return inOwner != nullptr && m_LockedBy == inOwner;
	}
	void TryToUnlock(const INode* inOwner)
	{
		if (m_LockedBy == inOwner)
		{
			m_LockedBy = nullptr;
		}
	}
	// These two throw if inOwner doesn't hold the lock.
	void Unlock(const INode* inOwner)
	{
		CheckLock(inOwner);
		m_LockedBy = nullptr;
	}
	void SetValue(T inValue, const INode* inOwner)
	{
		CheckLock(inOwner);
		const bool hasChanged = !Blackboard::IsSame(this->GetValue(), inValue);
		this->Store(std::move(inValue));
		if (hasChanged)
		{
			this->OnValueChanged(this->GetValue());
		}
	}

	// Writes the value if it is new and no other node holds the lock. Afterwards the lock is free, even if this node
	// held it before.
	void TryToSetResourceTo(T inValue, const INode* inOwner)
	{
		if (!Blackboard::IsSame(this->GetValue(), inValue) && TryToLock(inOwner))
		{
			SetValue(std::move(inValue), inOwner);
			TryToUnlock(inOwner);
		}
	}

protected:
	void FreeLock() { m_LockedBy = nullptr; }

private:
	void CheckLock(const INode* inOwner) const
	{
		if (m_LockedBy == nullptr)
		{
			throw std::logic_error("Resource is not locked!");
		}
		if (m_LockedBy != inOwner)
		{
			throw std::logic_error("Resource is not locked by this owner! [" +
			                       (inOwner != nullptr ? engine::ShortTypeName(typeid(*inOwner)) : "") + "]");
		}
	}

	const INode* m_LockedBy = nullptr;
};

// The body's access to a value that nodes can lock. Its writes ignore locks and always raise the event.
template <class T>
class ResourceInstance final : public Resource<T>
{
public:
	using Resource<T>::SetValue;
	void SetValue(T inValue)
	{
		this->Store(std::move(inValue));
		this->OnValueChanged(this->GetValue());
	}
	void ForceUnlock() { this->FreeLock(); }
};

// The body's access to a value that nodes can only read.
template <class T>
class ResourceReadOnlyInstance final : public ResourceRead<T>
{
public:
	void SetValue(T inValue)
	{
		this->Store(std::move(inValue));
		this->OnValueChanged(this->GetValue());
	}
};
