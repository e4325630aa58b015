#include "game/hud/markers/IndicatorHUDBase.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/core/scene/Physics.h"
#include "game/core/scene/ScreenResolutionUtils.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <array>
#include <cmath>

using engine::Vector2;
using engine::Vector3;

namespace
{

constexpr float BORDER_SHARE = 65.0f / 1024.0f; // fraction of the screen width
constexpr float CLEARLY_NEARER = 0.6f;          // fraction of the distance
constexpr float THUMB_SHARE = 0.29f;

} // namespace

void IndicatorHUDBase::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Arrow", &IndicatorHUDBase::m_Arrow);
	outType.Field("m_ArrowOffset", &IndicatorHUDBase::m_ArrowOffset);
}

void IndicatorHUDBase::HandleCreated()
{
	if (const engine::Canvas* canvas = engine::Canvas::Find(Holder()))
	{
		m_Canvas = &canvas->RootCanvas();
	}
	m_ScreenBorder = ScreenSize().X * BORDER_SHARE;
	if (ScreenResolutionUtils::IsiPhoneX())
	{
		m_ScreenBorderX = ScreenResolutionUtils::SideMargin;
		m_ScreenBorderY = ScreenResolutionUtils::BottomMargin;
	}
}

void IndicatorHUDBase::HandleStarted()
{
	// A marker that is part of the scene may have got its target before its first frame.
	if (!m_TrackedTransform)
	{
		PooledComponent::HandleStarted();
	}
}

// --- Activation ---

void IndicatorHUDBase::SetTrackedTransform(engine::SceneObject* inTarget)
{
	m_TrackedTransform = inTarget;
	Holder().SetActive(inTarget != nullptr);
}

void IndicatorHUDBase::Activate()
{
	if (!IsActivated())
	{
		Holder().SetActive(true);
		PooledComponent::Activate();
	}
}

void IndicatorHUDBase::Deactivate(bool inReturnToPool)
{
	if (IsActivated())
	{
		Holder().SetActive(false);
		PooledComponent::Deactivate(inReturnToPool);
	}
}

// --- Position ---

void IndicatorHUDBase::HandleLateUpdate()
{
	m_ScreenBorder = ScreenSize().X * BORDER_SHARE; // the window may have been resized
	if (!m_TrackedTransform)
	{
		Holder().SetActive(false);
	}
	else if (const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera())
	{
		IconUpdate(m_TrackedTransform->Position() + m_Offset, *camera);
	}
}

Vector2 IndicatorHUDBase::ScreenSize()
{
	return {static_cast<float>(engine::Screen::Width()), static_cast<float>(engine::Screen::Height())};
}

float IndicatorHUDBase::TouchControlsWidth()
{
	return engine::Device::IsMobile() ? ScreenSize().X * THUMB_SHARE : 0.0f;
}

bool IndicatorHUDBase::IsHidden(const engine::Vector3& inPoint, const engine::Camera& inCamera) const
{
	using engine::PhysicsWorld;
	const engine::Vector3 eye = inCamera.Holder().Position();
	const engine::Ray look{eye, inPoint - eye};
	const float distance = Distance(inPoint, eye);
	return PhysicsWorld::Raycast(look, distance, Physics::StaticObjects) ||
	       PhysicsWorld::Raycast(look, distance * CLEARLY_NEARER, Physics::Bit(Physics::HitCollider));
}

engine::Rect IndicatorHUDBase::PlaceOnScreen(engine::SceneObject& inElement)
{
	const engine::Canvas* canvas = engine::Canvas::Find(inElement);
	if (canvas == nullptr)
	{
		return {};
	}
	const std::array<Vector3, 4> corners = engine::UiRect::Get(inElement).WorldCorners();
	const Vector2 least = canvas->WorldToScreen(corners[0]);
	const Vector2 most = canvas->WorldToScreen(corners[2]);
	return {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

Vector3 IndicatorHUDBase::WorldToScreen(const engine::Camera& inCamera, const Vector3& inPoint)
{
	const Vector3 point = inCamera.WorldToViewport(inPoint);
	return {point.X * ScreenSize().X, point.Y * ScreenSize().Y, point.Z};
}

Vector2 IndicatorHUDBase::ClampScreenVector(const Vector3& inPoint)
{
	const Vector2 size = ScreenSize();
	const Vector2 center = size * 0.5f;
	Vector2 way = Vector2{inPoint.X, inPoint.Y} - center;
	const bool isBehind = inPoint.Z < 0.0f;
	if (isBehind || std::abs(way.X) > center.X || std::abs(way.Y) > center.Y)
	{
		// Moves the point so far out that clamping keeps its direction. A target straight behind appears at the bottom.
		const float length = way.Length();
		const Vector2 direction = length > 0.0f ? way / length : Vector2{0.0f, 1.0f};
		way = direction * (isBehind ? -center.Length() : center.Length());
	}
	const Vector2 least{m_ScreenBorder + m_ScreenBorderX, m_ScreenBorder + m_ScreenBorderY};
	const Vector2 most{size.X - m_ScreenBorder - m_ScreenBorderX, size.Y - m_ScreenBorder};
	return {std::min(std::max(center.X + way.X, least.X), most.X),
	        std::min(std::max(center.Y + way.Y, least.Y), most.Y)};
}

void IndicatorHUDBase::MoveToScreen(Vector2 inPoint)
{
	Vector3 place;
	if (m_Canvas && m_Canvas->ScreenToWorld(inPoint, place))
	{
		Holder().SetPosition(place);
	}
}

void IndicatorHUDBase::RotateArrow(Vector2 inDirection)
{
	if (m_Arrow)
	{
		const float angle = std::atan2(inDirection.Y, inDirection.X) * engine::RADIANS_TO_DEGREES - 90.0f;
		const auto rotation = engine::Quaternion::FromEuler({0.0f, 0.0f, angle});
		m_Arrow->Holder().SetLocalRotation(rotation);
		m_Arrow->Holder().SetLocalPosition(rotation * Vector3{0.0f, static_cast<float>(m_ArrowOffset), 0.0f});
	}
}
