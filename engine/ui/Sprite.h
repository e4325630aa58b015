#pragma once

#include "engine/maths/Shapes.h"
#include "engine/ui/UiRect.h"

#include <memory>
#include <string>

namespace engine
{

class Texture;

// A texture or a part of one, as images show it: data/PATH.png, with an optional data/PATH.sprite for its part and
// borders. Several sprites can share a texture (sprite atlas):
// <Sprite Texture="UI/Icons" Part="0 0 64 64" Border="8 8 8 8"/>.
class Sprite
{
public:
	explicit Sprite(std::shared_ptr<engine::Texture> inTexture);
	// `inPart` is in pixels from the lower left.
	Sprite(std::shared_ptr<engine::Texture> inTexture, const Rect& inPart, const UiMargins& inBorder = {});

	static std::shared_ptr<Sprite> LoadResource(const std::string& inPath);

	const std::string& Name() const { return m_Name; }
	const std::shared_ptr<engine::Texture>& Texture() const { return m_Texture; }
	// In canvas units, like everything below. Includes transparent margins that were trimmed.
	Vector2 Size() const;
	const UiMargins& Padding() const { return m_Padding; }
	// Nine-slice border, which keeps its size.
	const UiMargins& Border() const { return m_Border; }
	bool HasBorder() const;
	// Texture coordinates of its part, 0 to 1.
	Rect OuterUv() const;

private:
	std::string m_Name;
	std::shared_ptr<engine::Texture> m_Texture;
	Rect m_Part;         // in pixels
	float m_Unit = 1.0f; // canvas units per pixel
	UiMargins m_Border;
	UiMargins m_Padding;
};

} // namespace engine
