#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/core/pools/PooledRigidbody.h"

template <class T>
class SceneObjectPool;

// Ejects spent cartridge cases (shell casings) from an object pool.
class SimpleObjectEmitter final : public engine::Component
{
public:
	// Ejects one from the object's own pose, with the velocity of the character that carries it.
	void Emit();
	void Emit(const engine::Vector3& inPosition, const engine::Quaternion& inRotation);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	std::vector<engine::Template> m_Templates;
	int m_InitialSize = 10;
	float m_Scale = 1.0f;

	std::shared_ptr<SceneObjectPool<PooledRigidbody>> m_ShellPool;
	engine::Ref<engine::CharacterController> m_CharacterController;
};
