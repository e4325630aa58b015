#pragma once

#include "engine/core/TypeNames.h"

#include "engine/core/Component.h"
#include "engine/core/Time.h"

namespace Singletons
{

// Singleton component that creates itself on first use, on its own object in the current scene.
template <class T>
class LazyComponentSingleton : public engine::Component
{
public:
	// Returns nullptr for the rest of the frame in which the last one was destroyed, so that a scene's teardown does
	// not recreate it.
	static T* Instance()
	{
		if (!s_Instance)
		{
			CreateInstance();
		}
		return s_Instance.Get();
	}
	static void SetInstance(T* inInstance) { s_Instance = inInstance; }
	static void CreateInstance()
	{
		if (engine::Time::Now() > s_DestroyedTimestamp)
		{
			engine::SceneObject::Create("SingletonHolder_" + engine::FullTypeName(typeid(T)))
			    .template AddComponent<T>();
		}
	}

	virtual T* SetupInstance() { return dynamic_cast<T*>(this); }
	void HandleCreated() override { s_Instance = SetupInstance(); }
	void HandleDestroyed() override
	{
		s_Instance = nullptr;
		s_DestroyedTimestamp = engine::Time::Now();
	}

private:
	static inline engine::Ref<T> s_Instance;
	static inline double s_DestroyedTimestamp = -1.0;
};

} // namespace Singletons
