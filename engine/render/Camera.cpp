#include "engine/render/Camera.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{
const Registration<Camera> CAMERA_REGISTRATION("Camera");
std::vector<Camera*> g_RunningCameras;
Camera* g_CurrentCameras = nullptr;
} // namespace

void Camera::HandleEnabled()
{
	const auto place =
	    std::upper_bound(g_RunningCameras.begin(), g_RunningCameras.end(), m_Depth,
	                     [](float inDepth, const Camera* inCamera) { return inDepth < inCamera->m_Depth; });
	g_RunningCameras.insert(place, this);
}

void Camera::HandleDisabled()
{
	std::erase(g_RunningCameras, this);
}

const std::vector<Camera*>& Camera::All()
{
	return g_RunningCameras;
}

Camera* Camera::Main()
{
	const auto marked =
	    std::find_if(g_RunningCameras.begin(), g_RunningCameras.end(), [](const Camera* c) { return c->m_IsMain; });
	return marked != g_RunningCameras.end() ? *marked : nullptr;
}

Camera* Camera::Current()
{
	return g_CurrentCameras;
}

DrawScope::DrawScope(Camera& inCamera) : m_Previous(g_CurrentCameras)
{
	g_CurrentCameras = &inCamera;
}

DrawScope::~DrawScope()
{
	g_CurrentCameras = m_Previous;
}

void Camera::SetDepth(float inDepth)
{
	m_Depth = inDepth;
	if (IsRunning())
	{
		HandleDisabled();
		HandleEnabled();
	}
}

void Camera::SetReplacementShader(std::string inShader, std::string inTag)
{
	m_ReplacementShader = std::move(inShader);
	m_ReplacementTag = std::move(inTag);
}

void Camera::Render()
{
	if (DrawDevice* device = DrawDevice::Current())
	{
		device->DrawCamera(*this);
	}
}

Rect Camera::PixelRect() const
{
	const auto width = static_cast<float>(m_TargetTexture != nullptr ? m_TargetTexture->Width() : Screen::Width());
	const auto height = static_cast<float>(m_TargetTexture != nullptr ? m_TargetTexture->Height() : Screen::Height());
	return {m_Viewport.X * width, m_Viewport.Y * height, m_Viewport.Width * width, m_Viewport.Height * height};
}

float Camera::Aspect() const
{
	if (m_Aspect > 0.0f)
	{
		return m_Aspect;
	}
	const Rect pixels = PixelRect();
	return pixels.Height > 0.0f ? pixels.Width / pixels.Height : 1.0f;
}

Matrix4 Camera::WorldToCamera() const
{
	return Matrix4::FromPose(Holder().Position(), Holder().Rotation(), Vector3::One()).Inverse();
}

Matrix4 Camera::Projection() const
{
	return m_IsOrthographic ? Matrix4::Orthographic(m_OrthographicSize, Aspect(), m_NearPlane, m_FarPlane)
	                        : Matrix4::Perspective(m_FieldOfView, Aspect(), m_NearPlane, m_FarPlane);
}

Vector2 Camera::HalfExtents(float inDepth) const
{
	const float height =
	    m_IsOrthographic ? m_OrthographicSize : inDepth * std::tan(m_FieldOfView * 0.5f * DEGREES_TO_RADIANS);
	return {height * Aspect(), height};
}

Vector3 Camera::WorldToViewport(const Vector3& inWorld) const
{
	const Vector3 seen = Holder().Rotation().Inverse() * (inWorld - Holder().Position());
	const Vector2 half = HalfExtents(seen.Z);
	// On the camera's own plane there is no projection; uses the centre.
	const auto place = [](float inOffset, float inHalf) {
		return inHalf != 0.0f ? 0.5f + 0.5f * inOffset / inHalf : 0.5f;
	};
	return {place(seen.X, half.X), place(seen.Y, half.Y), seen.Z};
}

Vector3 Camera::ViewportToWorld(const Vector3& inViewport) const
{
	const Vector2 half = HalfExtents(inViewport.Z);
	const Vector3 seen{(inViewport.X * 2.0f - 1.0f) * half.X, (inViewport.Y * 2.0f - 1.0f) * half.Y, inViewport.Z};
	return Holder().Position() + Holder().Rotation() * seen;
}

Vector2 Camera::ScreenToViewport(Vector2 inScreen) const
{
	const Rect pixels = PixelRect();
	return {(inScreen.X - pixels.X) / pixels.Width, (inScreen.Y - pixels.Y) / pixels.Height};
}

Vector2 Camera::ViewportToScreen(Vector2 inViewport) const
{
	const Rect pixels = PixelRect();
	return {pixels.X + inViewport.X * pixels.Width, pixels.Y + inViewport.Y * pixels.Height};
}

Vector3 Camera::WorldToScreen(const Vector3& inWorld) const
{
	const Vector3 viewport = WorldToViewport(inWorld);
	const Vector2 screen = ViewportToScreen({viewport.X, viewport.Y});
	return {screen.X, screen.Y, viewport.Z};
}

Vector3 Camera::ScreenToWorld(const Vector3& inScreen) const
{
	const Vector2 viewport = ScreenToViewport({inScreen.X, inScreen.Y});
	return ViewportToWorld({viewport.X, viewport.Y, inScreen.Z});
}

Ray Camera::ScreenToRay(Vector2 inScreen) const
{
	return ViewportToRay(ScreenToViewport(inScreen));
}

Ray Camera::ViewportToRay(Vector2 inViewport) const
{
	const Vector3 origin = ViewportToWorld({inViewport.X, inViewport.Y, m_NearPlane});
	const Vector3 beyond = ViewportToWorld({inViewport.X, inViewport.Y, m_NearPlane + 1.0f});
	return {origin, (beyond - origin).Normalized()};
}

void Camera::Describe(TypeDescription& outType)
{
	outType.Field("FieldOfView", &Camera::m_FieldOfView);
	outType.Field("IsOrthographic", &Camera::m_IsOrthographic);
	outType.Field("OrthographicSize", &Camera::m_OrthographicSize);
	outType.Field("NearPlane", &Camera::m_NearPlane);
	outType.Field("FarPlane", &Camera::m_FarPlane);
	outType.Field("Depth", &Camera::m_Depth);
	outType.Field("LayerMask", &Camera::m_LayerMask);
	outType.Field("Clear", &Camera::m_Clear);
	outType.Field("BackgroundColor", &Camera::m_BackgroundColor);
	outType.Field("Viewport", &Camera::m_Viewport);
	outType.Field("Interval", &Camera::m_Interval);
	outType.Field("ReplacementShader", &Camera::m_ReplacementShader);
	outType.Field("ReplacementTag", &Camera::m_ReplacementTag);
	outType.Field("IsMain", &Camera::m_IsMain);
}

} // namespace engine
