#include "engine/physics/CharacterController.h"

#include "engine/core/Fields.h"

namespace engine
{

namespace
{

const Registration<CharacterController> REGISTRATION("CharacterController");

} // namespace

void CharacterController::SetHeight(float inHeight)
{
	m_Height = inHeight;
	HandleShapeChanged();
}

void CharacterController::SetRadius(float inRadius)
{
	m_Radius = inRadius;
	HandleShapeChanged();
}

bool CharacterController::Move(const Vector3& inDisplacement)
{
	Holder().SetPosition(Holder().Position() + inDisplacement);
	return m_IsGrounded;
}

bool CharacterController::SimpleMove(const Vector3&)
{
	return m_IsGrounded;
}

void CharacterController::Describe(TypeDescription& outType)
{
	outType.Field("Center", &CharacterController::m_Center);
	outType.Field("Height", &CharacterController::m_Height);
	outType.Field("Radius", &CharacterController::m_Radius);
	outType.Field("SlopeLimit", &CharacterController::m_SlopeLimit);
	outType.Field("StepOffset", &CharacterController::m_StepOffset);
}

} // namespace engine
