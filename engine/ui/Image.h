#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace engine
{

enum class ImageKind
{
	Simple,
	Sliced, // the sprite's border keeps its size, the middle is stretched
	Tiled,
	Filled // only a part of it, as a bar or a clock shows it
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
	// From now on nothing is drawn without one: it is still to come, and no white square.
	void AwaitSprite();
	bool NeedsSprite() const { return m_NeedsSprite; }
	ImageKind Kind() const { return m_Kind; }
	void SetKind(ImageKind inKind);
	ImageFill Fill() const { return m_Fill; }
	void SetFill(ImageFill inFill, bool inIsReversed = false);
	float FillAmount() const { return m_FillAmount; }
	void SetFillAmount(float inAmount);
	bool PreservesAspect() const { return m_PreservesAspect; }
	// As large as the sprite.
	void SetNativeSize();

	void BuildMesh(UiMesh& outMesh) override;
	Vector2 PreferredSize() override;

	static void Describe(TypeDescription& outType);

protected:
	// What the sprite covers when it keeps its proportions.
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
	float m_BorderScale = 1.0f; // of a sliced sprite's border
	bool m_IsHollow = false;    // only the border of a sliced sprite is drawn
	UiColor m_Shade;
};

// Shows a texture, also one that a camera draws into; nothing without one.
class RawImage : public Graphic
{
public:
	const std::shared_ptr<engine::Texture>& Texture() const { return m_Texture; }
	void SetTexture(std::shared_ptr<engine::Texture> inTexture);
	// The part that it shows, 0..1.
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
