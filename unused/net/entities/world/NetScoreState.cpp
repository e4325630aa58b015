#include "engine/core/ComponentType.h"
#include "engine/net/NetBehaviour.h"
#include "game/net/schema/SchemaNames.h"

// Replicates a score. Placeholder: its state is never filled.
class NetScoreState final : public engine::NetBehaviourOf<IB_ScoreState>
{
};

namespace
{
const engine::Registration<NetScoreState> NET_SCORE_STATE_REGISTRATION("NetScoreState");
}
