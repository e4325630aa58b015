#pragma once

#include "engine/core/Component.h"

// Singleton component that is never created or destroyed automatically: the first instance counts until it is
// destroyed.
template <class T>
class SoftSingleton : public engine::Component
{
public:
	static T* Instance() { return s_Instance.Get(); }

	void HandleCreated() override
	{
		if (!s_Instance)
		{
			s_Instance = dynamic_cast<T*>(this);
		}
	}
	void HandleDestroyed() override
	{
		if (s_Instance == dynamic_cast<T*>(this))
		{
			s_Instance = nullptr;
		}
	}

private:
	static inline engine::Ref<T> s_Instance;
};
