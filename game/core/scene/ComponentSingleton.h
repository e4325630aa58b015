#pragma once

#include "engine/core/Component.h"

namespace Singletons
{

// Tags for singleton classes.
class ISingleton
{
};
class ISingletonAwakeOnDestroy : public ISingleton
{
};

// Publishes a T while this component exists. Overrides of `HandleCreated` and `HandleDestroyed` must call these.
template <class T>
class ComponentSingletonBase : public engine::Component, public ISingletonAwakeOnDestroy
{
public:
	// nullptr before the first one is created and after any one is destroyed, even if another still exists.
	static T* Instance() { return s_Instance; }

	virtual T* SetupInstance() = 0;
	void HandleCreated() override { s_Instance = SetupInstance(); }
	void HandleDestroyed() override { s_Instance = nullptr; }

private:
	static inline T* s_Instance = nullptr;
};

// Singleton component: `class GameManager : public Singletons::ComponentSingleton<GameManager>`. If there are several,
// `Instance` returns the one created last.
template <class T>
class ComponentSingleton : public ComponentSingletonBase<T>
{
public:
	T* SetupInstance() override { return dynamic_cast<T*>(this); }
};

} // namespace Singletons
