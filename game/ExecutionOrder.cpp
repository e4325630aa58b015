#include "game/ExecutionOrder.h"

#include "engine/core/ComponentType.h"

#include <iterator>

namespace
{

// Lower numbers wake, start and update first; a class that is not listed has number 0.
constexpr engine::ExecutionEntry EXECUTION_ORDER[] = {
    {"Canvas", -1001},
    {"UiRect", -1000},
    {"InputManager_Wrapper", -100},
};

} // namespace

void SetUpExecutionOrder()
{
	engine::ComponentRegistry::SetExecutionOrder(EXECUTION_ORDER, std::size(EXECUTION_ORDER));
}
