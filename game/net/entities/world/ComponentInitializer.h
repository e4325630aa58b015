#pragma once

#include "engine/core/Component.h"

#include <vector>

// At its creation, removes the objects and components that this process doesn't need as a server or as a client.
// Without a network, everything stays.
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
