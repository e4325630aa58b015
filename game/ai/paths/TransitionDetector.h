#pragma once

#include "engine/core/Component.h"

#include <vector>

class AIAgentPath;
class AnimatorLink;

// Trigger at one end of an off-mesh link. Starts the crossing of a body that enters it and whose path uses the link.
class TransitionDetector final : public engine::Component
{
public:
	void RegisterForTransition(AIAgentPath& inAgent);
	void UnregisterForTransition(AIAgentPath& inAgent);

	static void Describe(engine::TypeDescription& outType);
	void HandleTriggerStays(engine::Collider& inCollider) override;

private:
	using Agents = std::vector<engine::Ref<AIAgentPath>>;

	void TraversingFinished(AIAgentPath& inAgent, bool);

	engine::Ref<AnimatorLink> m_Link;
	Agents m_Traversing;
	Agents m_ValidAgents;
};
