#pragma once

#include "engine/core/Component.h"

namespace engine
{

// Calls the frame callbacks of all enabled components. Only components that override a callback are called, sorted by
// their class's execution order (update order), then in the order in which they were enabled.
class ComponentScheduler
{
public:
	enum Kind
	{
		PHYSICS_STEP,
		UPDATE,
		ANIMATION,
		LATE_UPDATE
	};

	static void Add(Component& inComponent);
	static void Remove(Component& inComponent);

	// Calls HandleStarted on the components enabled since the last call.
	static void RunStarts();
	// Calls HandleStarted first for components enabled since `RunStarts`.
	static void Run(Kind inKind);

	// Whether the callbacks and tasks of a physics step are running. They advance by Time::PHYSICS_STEP, not by the
	// frame's time.
	static bool IsInPhysicsStep();
	static void SetInPhysicsStep(bool inIsInStep); // called by Frame

	// Runs a callback of a component. An exception is logged and ends only that callback.
	template <class Function>
	static void Guard(const Component& inComponent, Function inFunction)
	{
		try
		{
			inFunction();
		}
		catch (const std::exception& error)
		{
			LogError(inComponent, error);
		}
	}

private:
	static void Start(Component& inComponent);
	static void LogError(const Component& inComponent, const std::exception& inError);
};

} // namespace engine
