#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace engine
{

enum class ImageKind
{
	Simple,
	Sliced, // nine-slice: the border keeps its size
	Tiled,
	Filled // partly drawn, as a progress bar or timer
};

enum class ImageFill
{
	Horizontal, // from the left
	Vertical,   // from below
	Radial      // a full circle, clockwise from the top
};

// Shows a sprite, or a plain rectangle without one.
class Image : public Graphic
{
public:
	const std::shared_ptr<engine::Sprite>& Sprite() const { return m_Sprite; }
	void SetSprite(std::shared_ptr<engine::Sprite> inSprite);
	// From now on nothing is drawn without a sprite, instead of a white rectangle: it is still loading.
	void AwaitSprite();
	bool NeedsSprite() const { return m_NeedsSprite; }
	ImageKind Kind() const { return m_Kind; }
	void SetKind(ImageKind inKind);
	ImageFill Fill() const { return m_Fill; }
	void SetFill(ImageFill inFill, bool inIsReversed = false);
	float FillAmount() const { return m_FillAmount; }
	void SetFillAmount(float inAmount);
	bool PreservesAspect() const { return m_PreservesAspect; }
	// Sets the rectangle's size to the sprite's.
	void SetNativeSize();

	void BuildMesh(UiMesh& outMesh) override;
	Vector2 PreferredSize() override;

	static void Describe(TypeDescription& outType);

protected:
	// The area that the sprite covers, with its aspect ratio if that is preserved.
	Rect DrawnArea() const;

private:
	engine::Color ColorAt(float inY, const Rect& inArea) const;
	void AddPart(UiMesh& outMesh, const Rect& inPlace, const Rect& inUv) const;
	void AddSlices(UiMesh& outMesh) const;
	void AddTiles(UiMesh& outMesh) const;
	void AddFilled(UiMesh& outMesh) const;
	void AddCircle(UiMesh& outMesh, const Rect& inArea, const Rect& inUv) const;

	std::shared_ptr<engine::Sprite> m_Sprite;
	bool m_NeedsSprite = false;
	ImageKind m_Kind = ImageKind::Sliced;
	ImageFill m_Fill = ImageFill::Horizontal;
	bool m_IsFillReversed = false;
	float m_FillAmount = 1.0f;
	bool m_PreservesAspect = false;
	float m_BorderScale = 1.0f; // scale of a sliced border, or of tiles
	bool m_IsHollow = false;    // omits the centre of a sliced sprite
	UiColor m_Shade;
};

// Shows a texture, such as a camera's render texture. Draws nothing without one.
class RawImage : public Graphic
{
public:
	const std::shared_ptr<engine::Texture>& Texture() const { return m_Texture; }
	void SetTexture(std::shared_ptr<engine::Texture> inTexture);
	// The visible part of the texture, 0 to 1.
	const Rect& UvRect() const { return m_UvRect; }
	void SetNativeSize();

	void BuildMesh(UiMesh& outMesh) override;
	Vector2 PreferredSize() override;

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<engine::Texture> m_Texture;
	Rect m_UvRect{0.0f, 0.0f, 1.0f, 1.0f};
};

} // namespace engine
