#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/ui/Pointer.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/settings/controls/TouchControlDescriptor.h"

#include <optional>

namespace engine
{
class Canvas;
class Image;
class UiRect;
} // namespace engine

namespace Ui::Common
{
class Draggable;
}

namespace Ui::MainMenu::Options
{

// Represents a touch button on the layout screen. A touch selects it, and it can be dragged. Edits a copy of the
// settings until they are saved.
class TouchConfiguratorItem final : public engine::Component, public engine::PressTarget
{
public:
	using Descriptor = Settings::TouchControlDescriptor;

	static constexpr float MinimalScale = 0.02f;

	engine::Event<TouchConfiguratorItem&> OnSelected;

	void SetDescriptor(Descriptor& inDescriptor);
	Descriptor& Current() { return *m_Current; }

	void UpdateVisualValues();
	void UpdateDataValues();
	void SaveSettings();
	void ResetSettings();
	// Whether it is visible and can be touched.
	void SetActive(bool inIsActive);
	void OnPress();
	void Deselect();

	void HandleCreated() override { EnsureInit(); }
	void HandleEnabled() override;
	void HandleDisabled() override { Deselect(); }
	void HandleDestroyed() override;
	void HandlePointerDown(const engine::PointerEvent& inEvent) override;

private:
	void EnsureInit();
	void FillHolder(engine::SceneObject& outObject);
	engine::Task LoadPictures();
	void ShowIcon(bool inIsShown);
	engine::Canvas& Canvas();

	Descriptor* m_Original = nullptr; // static lifetime
	std::optional<Descriptor> m_Current;
	engine::Ref<engine::SceneObject> m_Look;
	engine::Ref<engine::Image> m_Sprite; // icon
	engine::Ref<engine::SceneObject> m_SelectedObject;
	engine::Ref<engine::UiRect> m_Rect;
	engine::Ref<engine::Canvas> m_Canvas;
	engine::Ref<Common::Draggable> m_Draggable;
	SpriteLoader::RequestHolder m_RequestHolder;
	SpriteLoader::RequestHolder m_RequestHolderWhite;
	bool m_Init = false;
	bool m_IsActive = true;
	bool m_IconLoaded = false;

	static inline engine::Ref<TouchConfiguratorItem> m_LastSelected; // among all items
};

} // namespace Ui::MainMenu::Options
