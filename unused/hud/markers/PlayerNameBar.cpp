/*
 * Keeps a name label at the height of a character's capsule, turns it towards the camera and hides
 * it on death. The collider and status are looked up once, at creation, while the camera is
 * searched for in each late update until one is found; before that, nothing else is updated.
 */
#include "unused/hud/markers/PlayerNameBar.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <cmath>

namespace Ui::GameHud
{

namespace
{

const engine::Registration<PlayerNameBar> PLAYER_NAME_BAR_REGISTRATION("PlayerNameBar");

constexpr float MIN_HEIGHT_CHANGE = 0.1f;

} // namespace

void PlayerNameBar::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MeshRenderer", &PlayerNameBar::m_MeshRenderer);
}

void PlayerNameBar::HandleCreated()
{
	m_Collider = GetComponentInParents<engine::CapsuleCollider>();
	m_ObjectStatus = m_Collider ? m_Collider->GetComponent<ObjectStatus>() : GetComponentInParents<ObjectStatus>();
}

void PlayerNameBar::SetName(const std::string& inName, const engine::Color& inColor)
{
	if (auto* text = GetComponent<engine::Label>())
	{
		text->SetColor(inColor);
		text->SetText(inName);
	}
}

void PlayerNameBar::FindTarget()
{
	// On the server this takes a camera found in the scene instead of the player camera.
	const engine::Camera* camera = NetworkingUtilities::IsServer() ? engine::FindComponent<engine::Camera>()
	                                                               : CameraProfileManagerBase::PlayerCamera();
	if (camera != nullptr)
	{
		m_Target = camera->Holder();
	}
}

void PlayerNameBar::HandleLateUpdate()
{
	if (!m_Target)
	{
		FindTarget();
	}
	if (!m_Target)
	{
		return;
	}
	// Equal values mean that the label is out of date: dead but visible, or alive but hidden. The
	// renderer is switched only then.
	if (m_ObjectStatus && m_ObjectStatus->IsDeath() == m_IsVisible)
	{
		m_IsVisible = !m_IsVisible;
		m_MeshRenderer->SetEnabled(m_IsVisible);
	}
	const engine::Vector3 way = Holder().Position() - m_Target->Position();
	// The height difference is dropped so that the label turns only about the vertical axis and
	// stays upright.
	Holder().SetRotation(engine::Quaternion::LookRotation({way.X, 0.0f, way.Z}));
	// A capsule that shrinks from 1.8 to 1.2 takes the label down with it; changes up to the
	// threshold are ignored.
	if (m_Collider && std::abs(m_Collider->Height() - m_LastHeight) > MIN_HEIGHT_CHANGE)
	{
		m_LastHeight = m_Collider->Height();
		Holder().SetLocalPosition({0.0f, m_LastHeight, 0.0f});
	}
}

} // namespace Ui::GameHud
