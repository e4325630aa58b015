#pragma once

#include "engine/core/Component.h"

namespace engine
{
class NetEntity;
}

// On a body's root object: refers to the network entity that the body belongs to.
class NetEntityPointer final : public engine::Component
{
public:
	engine::NetEntity* NetEntity() const { return m_NetEntity.Get(); }
	void SetNetEntity(engine::Ref<engine::NetEntity> inEntity) { m_NetEntity = std::move(inEntity); }

private:
	engine::Ref<engine::NetEntity> m_NetEntity;
};
