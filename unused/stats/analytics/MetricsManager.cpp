#include "engine/core/ComponentType.h"

// Placeholder in scenes; does nothing.
class MetricsManager final : public engine::Component
{
};

namespace
{
const engine::Registration<MetricsManager> METRICS_MANAGER("MetricsManager");
}
