#include "game/characters/records/HumanData.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<HumanData> HUMAN_DATA_REGISTRATION("HumanData");
} // namespace
