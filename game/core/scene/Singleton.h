#pragma once

#include "engine/core/Scene.h"

// A component that is found in the loaded scenes, or made on a hidden object that survives scene loads, when
// somebody first asks for it. A second one takes its whole object with it.
template <class T>
class Singleton : public engine::Component
{
public:
	static T* Instance()
	{
		if (!s_Instance)
		{
			s_Instance = engine::FindComponent<T>();
		}
		if (!s_Instance)
		{
			engine::SceneObject& holder = engine::SceneObject::Create("");
			holder.SurviveSceneLoads();
			s_Instance = holder.AddComponent<T>();
		}
		return s_Instance.Get();
	}

	void HandleCreated() override
	{
		T* self = dynamic_cast<T*>(this);
		// Somebody who woke earlier in the same scene may have found this one already.
		if (s_Instance && s_Instance != self)
		{
			Holder().Destroy();
			return;
		}
		s_Instance = self;
	}

private:
	static inline engine::Ref<T> s_Instance;
};

// The first of its kind keeps the place until it is destroyed; nobody is made or destroyed for it.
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
