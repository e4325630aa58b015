#include "engine/render/DrawDevice.h"

#include "engine/render/CanvasGeometry.h"

#include <array>

namespace engine
{

namespace
{
DrawDevice* g_CurrentDevice = nullptr;
} // namespace

DrawDevice* DrawDevice::Current()
{
	return g_CurrentDevice;
}

void DrawDevice::SetCurrent(DrawDevice* inDevice)
{
	g_CurrentDevice = inDevice;
}

void CanvasGeometry::AddQuad(const Rect& inPlace, const Rect& inUv, const Color& inColor,
                             const std::shared_ptr<engine::Texture>& inTexture, const Rect& inClip)
{
	if (Batches.empty() || Batches.back().Texture != inTexture || Batches.back().Material != nullptr ||
	    !(Batches.back().Clip == inClip))
	{
		Batches.push_back({inTexture, nullptr, inClip, static_cast<std::uint32_t>(Indices.size()), 0});
	}
	const auto first = static_cast<std::uint32_t>(Vertices.size());
	const std::array<std::uint8_t, 4> color = inColor.ToBytes();
	Vertices.push_back({{inPlace.X, inPlace.Y}, {inUv.X, inUv.Y}, color});
	Vertices.push_back({{inPlace.X, inPlace.Top()}, {inUv.X, inUv.Top()}, color});
	Vertices.push_back({{inPlace.Right(), inPlace.Top()}, {inUv.Right(), inUv.Top()}, color});
	Vertices.push_back({{inPlace.Right(), inPlace.Y}, {inUv.Right(), inUv.Y}, color});
	for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
	{
		Indices.push_back(first + corner);
	}
	Batches.back().IndexCount += 6;
}

} // namespace engine
