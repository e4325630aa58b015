/*
 * Starts a task that waits for the described delay and then switches off the object holding the
 * component.
 */
#include "unused/core/pools/DeactivateAfter.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<DeactivateAfter> DEACTIVATE_AFTER_REGISTRATION("DeactivateAfter");
}

void DeactivateAfter::HandleStarted()
{
	StartTask(Run());
}

engine::Task DeactivateAfter::Run()
{
	co_await engine::Seconds(m_After);
	Holder().SetActive(false);
}

void DeactivateAfter::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_After", &DeactivateAfter::m_After);
}
