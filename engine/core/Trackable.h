#pragma once

#include <cstddef>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine
{

// Can be the target of weak references (`Ref`), which are null once it is destroyed. Its listeners and tasks are
// skipped from then on. Scene objects and components are trackable; other classes can derive from it, too.
class Trackable
{
public:
	Trackable() = default;
	// A copy is a new target: references stay with the original.
	Trackable(const Trackable&) {}
	Trackable& operator=(const Trackable&) { return *this; }
	virtual ~Trackable() { Expire(); }

	// The control block that all weak references share. It outlives the target for as long as there are references.
	struct ControlBlock
	{
		int References = 0;
		bool IsOver = false;
	};

	ControlBlock* GetControlBlock() const;
	static void Release(ControlBlock* inBlock);

	// Whether its callbacks are still called.
	virtual bool IsListening() const { return true; }

protected:
	// From now on references to it are null, although its memory still exists.
	void Expire();

private:
	mutable ControlBlock* m_ControlBlock = nullptr;
};

namespace details
{
// Reports that a null reference was dereferenced.
[[noreturn]] void FailNullRef(const std::type_info& inTarget);

template <class T>
const Trackable* ToTrackable(const T* inTarget)
{
	if constexpr (std::is_convertible_v<const T*, const Trackable*>)
	{
		return inTarget;
	}
	else
	{
		static_assert(!std::is_final_v<T>, "nobody could notice its end: derive it from Trackable");
		return dynamic_cast<const Trackable*>(inTarget);
	}
}
} // namespace details

// Weak reference (weak pointer): null once its target is destroyed. T may be an interface that a trackable class
// implements. Use it for members; use raw pointers only within a call.
template <class T>
class Ref
{
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T* inTarget) { Bind(inTarget); }
	Ref(T& inTarget) { Bind(&inTarget); }
	Ref(const Ref& inOther) { Bind(inOther); }
	Ref(Ref&& inOther) noexcept
	    : m_Target(std::exchange(inOther.m_Target, nullptr)),
	      m_ControlBlock(std::exchange(inOther.m_ControlBlock, nullptr))
	{
	}
	template <class U>
	requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& inOther) { Bind(inOther.Get()); }
	~Ref() { Trackable::Release(m_ControlBlock); }

	Ref& operator=(Ref inOther) noexcept
	{
		std::swap(m_Target, inOther.m_Target);
		std::swap(m_ControlBlock, inOther.m_ControlBlock);
		return *this;
	}

	T* Get() const { return m_ControlBlock != nullptr && !m_ControlBlock->IsOver ? m_Target : nullptr; }
	T* operator->() const { return Present(); }
	T& operator*() const { return *Present(); }
	explicit operator bool() const { return Get() != nullptr; }

	friend bool operator==(const Ref& inA, const Ref& inB) { return inA.Get() == inB.Get(); }
	friend bool operator==(const Ref& inA, const T* inB) { return inA.Get() == inB; }
	friend bool operator==(const Ref& inA, std::nullptr_t) { return inA.Get() == nullptr; }

private:
	T* Present() const
	{
		T* target = Get();
		if (target == nullptr) [[unlikely]]
		{
			details::FailNullRef(typeid(T));
		}
		return target;
	}

	void Bind(T* inTarget)
	{
		const Trackable* trackable = inTarget != nullptr ? details::ToTrackable(inTarget) : nullptr;
		if (trackable != nullptr)
		{
			m_Target = inTarget;
			m_ControlBlock = trackable->GetControlBlock();
			++m_ControlBlock->References;
		}
	}
	void Bind(const Ref& inOther)
	{
		if (inOther.m_ControlBlock != nullptr)
		{
			m_Target = inOther.m_Target;
			m_ControlBlock = inOther.m_ControlBlock;
			++m_ControlBlock->References;
		}
	}

	T* m_Target = nullptr;
	Trackable::ControlBlock* m_ControlBlock = nullptr;
};

} // namespace engine
