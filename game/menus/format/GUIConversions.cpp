#include "game/menus/format/GUIConversions.h"

#include "engine/render/Camera.h"
#include "engine/ui/UiRect.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <array>

engine::Rect GUIConversions::GetScreenRectFrom(engine::UiRect& inRect)
{
	const std::array<engine::Vector3, 4> corners = inRect.WorldCorners();
	const engine::Camera* camera = CameraProfileManagerBase::HUDCamera();
	const engine::Vector3 low = camera != nullptr ? camera->WorldToScreen(corners[0]) : corners[0];
	const engine::Vector3 high = camera != nullptr ? camera->WorldToScreen(corners[2]) : corners[2];
	return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

void GUIConversions::SetScreenPosition(engine::UiRect& outRect, engine::Vector2 inPosition)
{
	const engine::Camera* camera = CameraProfileManagerBase::HUDCamera();
	const float depth = camera != nullptr ? CameraProfileManagerBase::HUDCameraZPlane : 0.0f;
	const engine::Vector3 point{inPosition.X, inPosition.Y, depth};
	outRect.Holder().SetPosition(camera != nullptr ? camera->ScreenToWorld(point) : point);
}

void GUIConversions::DecomposeMatrix(const engine::Matrix4& inMatrix, engine::Vector3& outScale,
                                     engine::Quaternion& outRotation, engine::Vector3& outPosition)
{
	const auto column = [&inMatrix](std::size_t inIndex) {
		const float* values = &inMatrix.M[inIndex * 4];
		return engine::Vector3{values[0], values[1], values[2]};
	};
	outPosition = column(3);
	outScale = {column(0).Length(), column(1).Length(), column(2).Length()};
	outRotation = engine::Quaternion::LookRotation(column(2), column(1));
}
