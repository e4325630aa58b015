#pragma once

#include "engine/core/Component.h"

#include <vector>

class AIAgentPath;
class AnimatorLink;

// The trigger at an end of a link. It starts the crossing of a body that comes by and whose path leads over the link.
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
