#pragma once

#include "engine/core/Scene.h"

// Singleton component: searched for in the loaded scenes on first use, and otherwise created on its own object, which
// survives scene loads. Any further instance destroys its object.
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
		// Components created earlier in the same scene may have called `Instance` already.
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
