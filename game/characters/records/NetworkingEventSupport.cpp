#include "game/characters/records/NetworkingEventSupport.h"

#include "engine/core/ComponentType.h"
#include "engine/net/NetEntity.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/characters/records/NetEntitySupport.h"
#include "game/core/scene/NetEntityPointer.h"

namespace
{

const engine::Registration<NetEntityPointer> NET_ENTITY_POINTER_REGISTRATION("NetEntityPointer");
const engine::Registration<NetEntitySupport> NET_ENTITY_SUPPORT_REGISTRATION("NetEntitySupport");

const NetEntitySupport* SupportOf(const engine::NetEntity* inEntity)
{
	return inEntity != nullptr ? inEntity->GetComponent<NetEntitySupport>() : nullptr;
}

} // namespace

void NetEntitySupport::Initialize(engine::Ref<engine::SceneObject> inRoot, engine::Ref<BrainHolder> inBrain)
{
	m_RootTransform = std::move(inRoot);
	m_Brain = std::move(inBrain);
}

engine::NetEntity* NetworkingEventSupport::GetNetEntityFromTransform(const engine::SceneObject* inBody)
{
	const auto* pointer = inBody != nullptr ? inBody->GetComponent<NetEntityPointer>() : nullptr;
	return pointer != nullptr ? pointer->NetEntity() : nullptr;
}

engine::SceneObject* NetworkingEventSupport::GetSceneObjectFromNetEntity(const engine::NetEntity* inEntity)
{
	const NetEntitySupport* support = SupportOf(inEntity);
	return support != nullptr ? support->RootTransform() : nullptr;
}

BasicBrain* NetworkingEventSupport::GetBrainFromNetEntity(const engine::NetEntity* inEntity)
{
	const NetEntitySupport* support = SupportOf(inEntity);
	return support != nullptr && support->Brain() != nullptr ? support->Brain()->GetBrain() : nullptr;
}

engine::NetEntity* NetworkingEventSupport::GetNetEntityFromBrain(const BasicBrain* inBrain)
{
	return inBrain != nullptr ? GetNetEntityFromTransform(inBrain->Memory().RootTransform.Get()) : nullptr;
}

void NetworkingEventSupport::Link(engine::NetEntity& outEntity, engine::SceneObject& outBody)
{
	outEntity.Holder().AddComponent<NetEntitySupport>().Initialize(outBody,
	                                                               outBody.GetComponentInChildren<BrainHolder>(true));
	outBody.AddComponent<NetEntityPointer>().SetNetEntity(outEntity);
}
