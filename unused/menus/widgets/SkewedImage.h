#pragma once

#include "engine/ui/Image.h"

#include <array>

namespace Ui::Common
{

// Image drawn as a parallelogram: its lower edge is shifted to the right.
class SkewedImage final : public engine::Image
{
public:
	// Returns the left, bottom, right and top edges of the sprite's visible part, without its transparent margins.
	std::array<float, 4> GetDrawingDimensions(bool inPreservesAspect) const;

	void BuildMesh(engine::UiMesh& outMesh) override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_SkewPixels = 0.0f; // in canvas units
};

} // namespace Ui::Common
