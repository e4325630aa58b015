#include "engine/window/MeshStore.h"

#include "engine/render/Mesh.h"

#include <cmath>
#include <cstddef>

namespace engine
{

namespace
{

struct DeviceVertex
{
	Vector3 Position;
	std::array<std::int8_t, 4> Normal;
	Vector2 Uv;
	std::array<std::uint8_t, 4> Color;
	std::array<std::uint8_t, 4> Bones; // two bones, then the first one's share
};

struct DeviceMesh
{
	GlVertexArray Array;
	GlBuffer Vertices;
	GlBuffer Indices;
	int Version = 0;
};

const void* At(std::size_t inOffset)
{
	return reinterpret_cast<const void*>(inOffset);
}

void DescribeVertices()
{
	const GLsizei size = sizeof(DeviceVertex);
	glVertexAttribPointer(POSITION_PLACE, 3, GL_FLOAT, GL_FALSE, size, At(offsetof(DeviceVertex, Position)));
	glVertexAttribPointer(NORMAL_PLACE, 4, GL_BYTE, GL_TRUE, size, At(offsetof(DeviceVertex, Normal)));
	glVertexAttribPointer(UV_PLACE, 2, GL_FLOAT, GL_FALSE, size, At(offsetof(DeviceVertex, Uv)));
	glVertexAttribPointer(COLOR_PLACE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, At(offsetof(DeviceVertex, Color)));
	glVertexAttribIPointer(BONES_PLACE, 4, GL_UNSIGNED_BYTE, size, At(offsetof(DeviceVertex, Bones)));
	for (GLuint place = POSITION_PLACE; place <= LIGHTS_PLACE; ++place)
	{
		glEnableVertexAttribArray(place);
		glVertexAttribDivisor(place, place >= ROWS_PLACE ? 1 : 0);
	}
}

void Upload(const Mesh& inMesh, const DeviceMesh& inDevice)
{
	// Kept between calls: lines and trails of meshes change every frame.
	static std::vector<DeviceVertex> vertices;
	vertices.clear();
	for (const MeshVertex& vertex : inMesh.Vertices())
	{
		const auto byte = [](float inValue) { return static_cast<std::int8_t>(std::lround(inValue * 127.0f)); };
		vertices.push_back({vertex.Position,
		                    {byte(vertex.Normal.X), byte(vertex.Normal.Y), byte(vertex.Normal.Z), 0},
		                    vertex.Uv,
		                    vertex.Color,
		                    {vertex.Bones[0], vertex.Bones[1], vertex.FirstWeight, 0}});
	}
	const GLenum use = inMesh.Version() > 3 ? GL_STREAM_DRAW : GL_STATIC_DRAW;
	glBindBuffer(GL_ARRAY_BUFFER, inDevice.Vertices.Name());
	glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(DeviceVertex)), vertices.data(),
	             use);
	const std::vector<std::uint32_t>& indices = inMesh.Indices();
	glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, inDevice.Indices.Name());
	glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)),
	             indices.data(), use);
}

} // namespace

void MeshStore::Bind(const Mesh& inMesh)
{
	auto* device = inMesh.DeviceData.Get<DeviceMesh>();
	const bool isNew = device == nullptr;
	if (isNew)
	{
		device = &inMesh.DeviceData.Make<DeviceMesh>();
	}
	glBindVertexArray(device->Array.Name());
	// Asking for the vertices may first read the mesh's file, which counts as a change.
	inMesh.Vertices();
	if (device->Version != inMesh.Version())
	{
		device->Version = inMesh.Version();
		Upload(inMesh, *device);
	}
	if (isNew)
	{
		DescribeVertices();
	}
}

void MeshStore::PointAtInstances(std::size_t inOffset)
{
	const GLsizei size = sizeof(MeshInstance);
	for (std::size_t row = 0; row < 3; ++row)
	{
		glVertexAttribPointer(static_cast<GLuint>(ROWS_PLACE + row), 4, GL_FLOAT, GL_FALSE, size,
		                      At(inOffset + row * 4 * sizeof(float)));
	}
	glVertexAttribPointer(INSTANCE_COLOR_PLACE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size,
	                      At(inOffset + offsetof(MeshInstance, Color)));
	glVertexAttribPointer(EMISSION_PLACE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size,
	                      At(inOffset + offsetof(MeshInstance, Emission)));
	glVertexAttribIPointer(LIGHTS_PLACE, 4, GL_UNSIGNED_BYTE, size, At(inOffset + offsetof(MeshInstance, Lights)));
}

} // namespace engine
