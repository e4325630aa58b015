#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

namespace engine
{
class Camera;
}
class Menu3DItemsManager;

// The part of a screen on which the player drags what stands behind it.
class UiRotateArea : public engine::Component, public engine::DragTarget, public engine::ClickTarget
{
public:
	void HandleDragBegan(const engine::PointerEvent& inEvent) override;
	void HandleDragEnded(const engine::PointerEvent& inEvent) override;

protected:
	virtual void BeginTurning() = 0;
	virtual void EndTurning() = 0;
	// How far the pointer has come since then, as a part of the camera's picture.
	engine::Vector2 Way(const engine::PointerEvent& inEvent) const;

	bool m_IsDragging = false;
	engine::Ref<engine::Camera> m_CameraUsed;

private:
	engine::Vector2 m_StartPos;
};

// Turns and tilts the item.
class UiRotateItem final : public UiRotateArea
{
public:
	void HandleDragged(const engine::PointerEvent& inEvent) override;
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void BeginTurning() override;
	void EndTurning() override;

private:
	engine::Ref<Menu3DItemsManager> m_Manager3DItems;
	bool _verticalDragging = false;
};

// Turns one of the stages on which characters stand.
class UiRotateModel final : public UiRotateArea
{
public:
	void HandleDragged(const engine::PointerEvent& inEvent) override;
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;

	static void Describe(engine::TypeDescription& outType);

protected:
	void BeginTurning() override;
	void EndTurning() override;

private:
	ObjectDragType dragType = ObjectDragType::PlayerProfile;
	engine::Ref<Menu3DObjectsManager> Manager3Dobjects;
};
