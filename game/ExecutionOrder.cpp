#include "game/ExecutionOrder.h"

#include "engine/core/ComponentType.h"

#include <iterator>

namespace
{

// Lower numbers wake, start and update first; a class that is not listed has number 0.
constexpr engine::ExecutionEntry EXECUTION_ORDER[] = {
    {"InputManager_Wrapper", -100}, {"HumanBrain_Component", -50}, // the statuses look for the brain when they wake
};

} // namespace

void SetUpExecutionOrder()
{
	engine::ComponentRegistry::SetExecutionOrder(EXECUTION_ORDER, std::size(EXECUTION_ORDER));
}
