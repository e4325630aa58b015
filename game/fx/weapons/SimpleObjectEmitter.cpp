#include "game/fx/weapons/SimpleObjectEmitter.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/NetworkingUtilities.h"

namespace
{
const engine::Registration<SimpleObjectEmitter> EMITTER_REGISTRATION("SimpleObjectEmitter");
} // namespace

void SimpleObjectEmitter::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Templates", &SimpleObjectEmitter::m_Templates);
	outType.Field("m_InitialSize", &SimpleObjectEmitter::m_InitialSize);
	outType.Field("m_Scale", &SimpleObjectEmitter::m_Scale);
}

void SimpleObjectEmitter::HandleCreated()
{
	// Servers don't render.
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	engine::SceneObject& container = engine::SceneObject::Create("Container_" + Holder().Name());
	m_ShellPool = SceneObjectPool<PooledRigidbody>::CreatePool(m_InitialSize, m_Templates, &container);
}

void SimpleObjectEmitter::HandleStarted()
{
	m_CharacterController = GetComponentInParents<engine::CharacterController>();
}

void SimpleObjectEmitter::HandleDestroyed()
{
	if (m_ShellPool != nullptr)
	{
		m_ShellPool->DestroyPool();
	}
}

void SimpleObjectEmitter::Emit()
{
	PooledRigidbody* const shell =
	    m_ShellPool != nullptr ? m_ShellPool->Acquire(Holder().Position(), Holder().Rotation()) : nullptr;
	if (shell != nullptr)
	{
		shell->m_CharacterController = m_CharacterController;
		shell->Holder().SetLocalScale(engine::Vector3::One() * m_Scale);
		shell->Activate();
	}
}

void SimpleObjectEmitter::Emit(const engine::Vector3& inPosition, const engine::Quaternion& inRotation)
{
	PooledRigidbody* const shell = m_ShellPool != nullptr ? m_ShellPool->Acquire(inPosition, inRotation) : nullptr;
	if (shell != nullptr)
	{
		shell->Activate();
	}
}
