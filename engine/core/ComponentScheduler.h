#pragma once

#include "engine/core/Component.h"

namespace engine
{

// Who wants which callback of the frame. Components are called by their class's execution number, then in the order
// in which they were switched on.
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

	// Starts whoever was switched on since the last call.
	static void RunStarts();
	// Also starts those of them that were switched on so late that their first turn comes before their start.
	static void Run(Kind inKind);

	// Runs one callback of a component; what it throws is logged and ends only that callback.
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
