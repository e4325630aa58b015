#pragma once

#include "engine/core/Component.h"

#include <vector>

class OnWillRenderRedirectorWrapper;

// Components that report when an AI-controlled character is about to be rendered.
class VisibilityNotifier : public engine::Component
{
public:
	std::vector<engine::Ref<OnWillRenderRedirectorWrapper>> m_OnWillRenderRedirectors;
};
