#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <string>

namespace engine
{
class CapsuleCollider;
class Graphic;
} // namespace engine

class ObjectStatus;

namespace Ui::GameHud
{

// Name above the head of a character while they are alive. Always faces the camera.
class PlayerNameBar final : public engine::Component
{
public:
	void SetName(const std::string& inName, const engine::Color& inColor);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleLateUpdate() override;

private:
	void FindTarget();

	engine::Ref<engine::Graphic> m_MeshRenderer;

	engine::Ref<engine::SceneObject> m_Target; // the camera that it faces
	engine::Ref<engine::CapsuleCollider> m_Collider;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	float m_LastHeight = 0.0f;
	bool m_IsVisible = false;
};

} // namespace Ui::GameHud
