#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/characters/ClassBuild.h"

namespace engine
{
class Button;
class Image;
class Label;
class Material;
class RawImage;
} // namespace engine

// Card for one of the player's builds in the character selection: an image, the name and the power, or that the
// character is locked.
class PlayerCharacterHUD final : public engine::Component
{
public:
	bool IsLocked() const { return m_IsLocked; }
	bool IsEmpty() const { return m_IsEmpty; }
	void SetIsEmpty(bool inIsEmpty) { m_IsEmpty = inIsEmpty; }

	void SetPlayer(const ClassBuild& inBuild);
	void Reset() { m_IsEmpty = true; }
	engine::Task LoadImages(ClassBuild inBuild);

	engine::Button* Button() const { return m_Button.Get(); }
	engine::Image* FrameImage() const { return m_FrameImage.Get(); }

	void HandleEnabled() override { Reset(); }
	void HandleDisabled() override { Reset(); }
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetIsLocked(bool inIsLocked) { m_IsLocked = inIsLocked; }

private:
	engine::Ref<engine::RawImage> m_CharacterImage;
	engine::Ref<engine::Image> m_FrameImage; // around the selected card
	engine::Ref<engine::Label> m_CharacterNameText;
	engine::Ref<engine::Label> m_PowerText;
	engine::Ref<engine::Button> m_Button;
	std::shared_ptr<engine::Material> m_InvertMaterial; // for the image of a locked character

	SpriteLoader::RequestHolder m_RequestHolder;
	bool m_IsLocked = false;
	bool m_IsEmpty = true;
};
