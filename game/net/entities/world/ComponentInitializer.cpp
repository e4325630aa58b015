#include "game/net/entities/world/ComponentInitializer.h"

#include "engine/core/Fields.h"
#include "game/core/scene/NetworkingUtilities.h"

namespace
{

const engine::Registration<ComponentInitializer> COMPONENT_INITIALIZER_REGISTRATION("ComponentInitializer");

// Disabled first, because the destruction takes effect later, and they must not run until then.
void RemoveComponents(const std::vector<engine::Ref<engine::Component>>& inComponents)
{
	for (const engine::Ref<engine::Component>& component : inComponents)
	{
		if (component)
		{
			component->SetEnabled(false);
			component->Holder().RemoveComponent(*component);
		}
	}
}

void RemoveSceneObjects(const std::vector<engine::Ref<engine::SceneObject>>& inObjects)
{
	for (const engine::Ref<engine::SceneObject>& object : inObjects)
	{
		if (object)
		{
			object->SetActive(false);
			object->Destroy();
		}
	}
}

} // namespace

void ComponentInitializer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RemoveSceneObjectOnServer", &ComponentInitializer::m_RemoveSceneObjectOnServer);
	outType.Field("m_RemoveSceneObjectOnClient", &ComponentInitializer::m_RemoveSceneObjectOnClient);
	outType.Field("m_RemoveComponentOnServer", &ComponentInitializer::m_RemoveComponentOnServer);
	outType.Field("m_RemoveComponentOnClient", &ComponentInitializer::m_RemoveComponentOnClient);
}

void ComponentInitializer::HandleCreated()
{
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		Holder().RemoveComponent(*this);
		return;
	}
	const bool isServer = NetworkingUtilities::IsServer();
	RemoveComponents(isServer ? m_RemoveComponentOnServer : m_RemoveComponentOnClient);
	RemoveSceneObjects(isServer ? m_RemoveSceneObjectOnServer : m_RemoveSceneObjectOnClient);
}
