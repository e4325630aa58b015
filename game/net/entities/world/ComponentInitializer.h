#pragma once

#include "engine/core/Component.h"

#include <vector>

// Takes away, right at the start, what this process has no use for in its role. Without a network everything stays.
class ComponentInitializer final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	std::vector<engine::Ref<engine::SceneObject>> m_RemoveSceneObjectOnServer;
	std::vector<engine::Ref<engine::SceneObject>> m_RemoveSceneObjectOnClient;
	std::vector<engine::Ref<engine::Component>> m_RemoveComponentOnServer;
	std::vector<engine::Ref<engine::Component>> m_RemoveComponentOnClient;
};
