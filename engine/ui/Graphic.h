#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "engine/tween/Tween.h"
#include "engine/ui/UiColor.h"

#include <cstdint>
#include <memory>

namespace engine
{

class Canvas;
class Material;
class UiMesh;
class UiRect;

// Something that a canvas draws in a rectangle.
class Graphic : public Component
{
public:
	Graphic();
	~Graphic() override;

	// A class that overrides one of these calls it as well.
	void HandleEnabled() override;
	void HandleDisabled() override;

	const engine::Color& Color() const { return m_Color; }
	void SetColor(const engine::Color& inColor);
	float Alpha() const { return m_Color.A; }
	void SetAlpha(float inAlpha);
	// None draws it plainly. Others count by their shader's blending, and by "_Grey", which takes the colour away.
	const std::shared_ptr<engine::Material>& Material() const { return m_Material; }
	void SetMaterial(std::shared_ptr<engine::Material> inMaterial) { m_Material = std::move(inMaterial); }
	// Whether pointers meet it or what is behind it.
	bool IsPointerTarget() const { return m_IsPointerTarget; }
	void SetPointerTarget(bool inIsTarget) { m_IsPointerTarget = inIsTarget; }

	// The tint multiplies the colour; buttons show their states with it.
	const engine::Color& Tint() const { return m_Tint; }
	void SetTint(const engine::Color& inTint);
	// In unscaled time unless asked otherwise.
	void FadeTint(const engine::Color& inTint, double inSeconds, bool inIsScaled = false);
	void FadeAlpha(float inAlpha, double inSeconds, bool inIsScaled = false);

	UiRect& Area() const;
	engine::Canvas* Canvas() const;

	// Adds its triangles in the space of its rectangle. The tint is added by the canvas.
	virtual void BuildMesh(UiMesh& outMesh) = 0;
	// After whatever changed it but its rectangle's size; the canvas then asks for the triangles anew.
	void MarkChanged() { m_IsChanged = true; }
	// What a size fitter or layout group gives it when nothing else is said.
	virtual Vector2 PreferredSize() { return {}; }

	static void Describe(TypeDescription& outType);

protected:
	// Letters stand sharply only on whole pixels.
	virtual bool SnapsToPixels() const { return false; }

private:
	friend class CanvasBuilder;

	UiColor m_Color;
	engine::Color m_Tint;
	std::shared_ptr<engine::Material> m_Material;
	bool m_IsPointerTarget = true;
	Tween m_Fade;

	bool m_IsChanged = true;
	std::unique_ptr<UiMesh> m_Mesh; // as it was last built, for these:
	Rect m_MeshArea;
	float m_MeshScale = 0.0f;
};

} // namespace engine
