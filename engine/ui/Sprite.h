#pragma once

#include "engine/maths/Shapes.h"
#include "engine/ui/UiRect.h"

#include <memory>
#include <string>

namespace engine
{

class Texture;

// A picture, or a part of one, as images show it: data/PATH.png, with its borders and its part told by data/PATH.sprite
// where it has any. Many sprites can share a picture: <Sprite Texture="UI/Icons" Part="0 0 64 64" Border="8 8 8 8"/>.
class Sprite
{
public:
	explicit Sprite(std::shared_ptr<engine::Texture> inTexture);
	// A part in pixels, from the lower left.
	Sprite(std::shared_ptr<engine::Texture> inTexture, const Rect& inPart, const UiMargins& inBorder = {});

	static std::shared_ptr<Sprite> LoadResource(const std::string& inPath);

	const std::string& Name() const { return m_Name; }
	const std::shared_ptr<engine::Texture>& Texture() const { return m_Texture; }
	// In canvas units, as all that follows; transparent margins that were cut away count.
	Vector2 Size() const;
	const UiMargins& Padding() const { return m_Padding; }
	// What keeps its size when the image is sliced.
	const UiMargins& Border() const { return m_Border; }
	bool HasBorder() const;
	// Of its part, 0..1.
	Rect OuterUv() const;

private:
	std::string m_Name;
	std::shared_ptr<engine::Texture> m_Texture;
	Rect m_Part;         // in pixels
	float m_Unit = 1.0f; // of a pixel
	UiMargins m_Border;
	UiMargins m_Padding;
};

} // namespace engine
