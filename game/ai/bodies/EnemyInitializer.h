#pragma once

#include "engine/core/Component.h"

#include <vector>

class OnWillRenderRedirectorWrapper;

// STAND-IN: knows the parts of a computer-controlled body. The brain, the controller and the level are still missing.
class EnemyInitializer : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

	std::vector<engine::Ref<OnWillRenderRedirectorWrapper>> m_OnWillRenderRedirectors;
};
