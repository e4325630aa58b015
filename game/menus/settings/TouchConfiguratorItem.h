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

// Stands for a button of the touch screen while the player arranges them: he touches it to select it, and drags it. It
// works on a copy, until that is saved.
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
	// Whether it can be seen and touched.
	void SetActive(bool inIsActive);
	void OnPress();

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
	void Deselect();
	engine::Canvas& Canvas();

	Descriptor* m_Original = nullptr; // lives as long as the program
	std::optional<Descriptor> m_Current;
	engine::Ref<engine::SceneObject> m_Look;
	engine::Ref<engine::Image> m_Sprite; // its sign
	engine::Ref<engine::SceneObject> m_SelectedObject;
	engine::Ref<engine::UiRect> m_Rect;
	engine::Ref<engine::Canvas> m_Canvas;
	engine::Ref<Common::Draggable> m_Draggable;
	SpriteLoader::RequestHolder m_RequestHolder;
	SpriteLoader::RequestHolder m_RequestHolderWhite;
	bool m_Init = false;
	bool m_IsActive = true;
	bool m_IconLoaded = false;

	static inline engine::Ref<TouchConfiguratorItem> m_LastSelected; // of all
};

} // namespace Ui::MainMenu::Options
