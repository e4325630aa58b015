#pragma once

#include "engine/ui/Image.h"

#include <array>

namespace Ui::Common
{

// A picture as a parallelogram: its lower edge is shifted to the right against the upper one.
class SkewedImage final : public engine::Image
{
public:
	// Left, bottom, right and top of what the sprite covers, without its transparent margins.
	std::array<float, 4> GetDrawingDimensions(bool inPreservesAspect) const;

	void BuildMesh(engine::UiMesh& outMesh) override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_SkewPixels = 0.0f; // canvas units
};

} // namespace Ui::Common
