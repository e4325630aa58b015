/*
 * Starts the crossing of a link when a registered agent's body is in the trigger. An agent has to
 * be registered first, and is listed as traversing until the link reports the end through
 * TraversingFinished. It stays registered after that, so it can cross again until it is
 * unregistered.
 */
#include "game/ai/paths/TransitionDetector.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "game/ai/controllers/AIController.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/ai/paths/AnimatorLink.h"
#include "game/core/scene/Physics.h"

#include <algorithm>

namespace
{

const engine::Registration<TransitionDetector> TRANSITION_DETECTOR("TransitionDetector");

template <class Agents>
bool Has(const Agents& inAgents, const AIAgentPath& inAgent)
{
	return std::find(inAgents.begin(), inAgents.end(), &inAgent) != inAgents.end();
}

template <class Agents>
void Forget(Agents& outAgents, const AIAgentPath& inAgent)
{
	// Also drops references that have become empty.
	std::erase_if(outAgents, [&](const auto& inEach) { return !inEach || inEach == &inAgent; });
}

} // namespace

void TransitionDetector::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Link", &TransitionDetector::m_Link);
}

void TransitionDetector::RegisterForTransition(AIAgentPath& inAgent)
{
	if (!Has(m_ValidAgents, inAgent))
	{
		m_ValidAgents.emplace_back(inAgent);
	}
}

void TransitionDetector::UnregisterForTransition(AIAgentPath& inAgent)
{
	Forget(m_ValidAgents, inAgent);
}

void TransitionDetector::HandleTriggerStays(engine::Collider& inCollider)
{
	// The collider belongs to a child object; the controller is looked up on its parent.
	const engine::SceneObject* const body = inCollider.Holder().Parent();
	if (inCollider.Holder().Layer() != Physics::EnemyTriggerCollider || body == nullptr || !m_Link)
	{
		return;
	}
	const AIController* const controller = body->GetComponent<AIController>();
	AIAgentPath* const agent = controller != nullptr ? controller->AgentPath() : nullptr;
	// The contact is reported repeatedly, so an agent that is already crossing must be skipped.
	if (agent == nullptr || Has(m_Traversing, *agent) || !Has(m_ValidAgents, *agent))
	{
		return;
	}
	// Without a result no crossing began. The agent isn't listed then, and the next contact tries
	// again.
	if (m_Link->Traverse(Holder(), *agent, {this, &TransitionDetector::TraversingFinished}) != nullptr)
	{
		m_Traversing.emplace_back(*agent);
	}
}

void TransitionDetector::TraversingFinished(AIAgentPath& inAgent, bool)
{
	Forget(m_Traversing, inAgent);
}
