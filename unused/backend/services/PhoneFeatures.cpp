/*
 * Registers the three recording components, each under its class name, and adds no behaviour to
 * them.
 */
#include "unused/backend/services/PhoneFeatures.h"

#include "engine/core/ComponentType.h"

namespace
{

const engine::Registration<ReplayKitRecordingStarter> RECORDING_STARTER("ReplayKitRecordingStarter");
const engine::Registration<ReplayKitRecordingStopper> RECORDING_STOPPER("ReplayKitRecordingStopper");
const engine::Registration<ReplayKitBehavior> RECORDING("ReplayKitBehavior");

} // namespace
