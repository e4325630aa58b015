/*
 * Registers HumanData with the engine under its own class name.
 */
#include "game/characters/HumanData.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<HumanData> REGISTRATION("HumanData");
} // namespace
