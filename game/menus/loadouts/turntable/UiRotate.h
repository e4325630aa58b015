#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

namespace engine
{
class Camera;
}
class Menu3DItemsManager;

// Screen area on which the player rotates the object behind it by dragging.
class UiRotateArea : public engine::Component, public engine::DragTarget, public engine::ClickTarget
{
public:
	void HandleDragBegan(const engine::PointerEvent& inEvent) override;
	void HandleDragEnded(const engine::PointerEvent& inEvent) override;
	void HandleDisabled() override;

protected:
	virtual void BeginTurning() = 0;
	virtual void EndTurning() = 0;
	// Drag distance as a fraction of the viewport.
	engine::Vector2 DragFraction(const engine::PointerEvent& inEvent) const;

	bool m_IsDragging = false;
	engine::Ref<engine::Camera> m_CameraUsed;

private:
	engine::Vector2 m_StartPos;
};

// Rotates and tilts the previewed item.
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

// Rotates one of the stages with characters.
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
