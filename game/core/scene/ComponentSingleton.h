#pragma once

#include "engine/core/Component.h"

namespace Singletons
{

// Mark the classes that stand for themselves alone.
class ISingleton
{
};
class ISingletonAwakeOnDestroy : public ISingleton
{
};

// Publishes a T for as long as this component lives. A class that overrides `HandleCreated` or `HandleDestroyed`
// calls the one here as well.
template <class T>
class ComponentSingletonBase : public engine::Component, public ISingletonAwakeOnDestroy
{
public:
	// None before the first one is created and after any one is destroyed, even if another still lives.
	static T* Instance() { return s_Instance; }

	virtual T* SetupInstance() = 0;
	void HandleCreated() override { s_Instance = SetupInstance(); }
	void HandleDestroyed() override { s_Instance = nullptr; }

private:
	static inline T* s_Instance = nullptr;
};

// A component that exists once and is reached from anywhere: `class GameManager : public
// Singletons::ComponentSingleton<GameManager>`. The latest one created is the one that is found.
template <class T>
class ComponentSingleton : public ComponentSingletonBase<T>
{
public:
	T* SetupInstance() override { return dynamic_cast<T*>(this); }
};

} // namespace Singletons
