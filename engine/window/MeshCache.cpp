#include "engine/window/MeshCache.h"

#include "engine/render/Mesh.h"

#include <cmath>
#include <cstddef>
#include <memory>

namespace engine
{

namespace
{

struct DeviceVertex
{
	Vector3 Position;
	std::array<std::int8_t, 4> Normal;
	Vector2 Uv;
	Vector2 LightmapUv;
	std::array<std::uint8_t, 4> Color;
	std::array<std::uint8_t, 4> Bones; // two bones, weight of the first, material's tint
	std::array<std::uint8_t, 4> Finish;
};

struct DeviceMesh
{
	GlVertexArray Array;
	GlBuffer Vertices;
	GlBuffer Indices;
	int Version = 0;
	int Context = CurrentContext();

	std::array<std::unique_ptr<Mesh>, 2> Finer; // subdivided once and twice
	int FinerVersion = 0;
};

DeviceMesh* FindDevice(const Mesh& inMesh)
{
	auto* device = inMesh.DeviceData.Get<DeviceMesh>();
	const bool isUsable = device != nullptr && device->Context == CurrentContext();
	return isUsable ? device : &inMesh.DeviceData.Make<DeviceMesh>();
}

// Above this, subdividing costs more than the lighting is worth.
constexpr std::size_t MAX_INDICES_TO_REFINE = 400;

MeshVertex Middle(const MeshVertex& inA, const MeshVertex& inB)
{
	MeshVertex middle = inA;
	middle.Position = (inA.Position + inB.Position) * 0.5f;
	middle.Normal = (inA.Normal + inB.Normal).Normalized();
	middle.Uv = (inA.Uv + inB.Uv) * 0.5f;
	middle.LightmapUv = (inA.LightmapUv + inB.LightmapUv) * 0.5f;
	return middle;
}

// Splits every triangle into four.
std::unique_ptr<Mesh> Subdivide(const Mesh& inMesh)
{
	std::vector<MeshVertex> vertices = inMesh.Vertices();
	std::vector<std::uint32_t> indices;
	const std::vector<std::uint32_t>& old = inMesh.Indices();
	for (std::size_t i = 0; i + 2 < old.size(); i += 3)
	{
		const std::array<std::uint32_t, 3> corner = {old[i], old[i + 1], old[i + 2]};
		const auto side = static_cast<std::uint32_t>(vertices.size());
		for (std::size_t k = 0; k < 3; ++k)
		{
			vertices.push_back(Middle(vertices[corner[k]], vertices[corner[(k + 1) % 3]]));
		}
		indices.insert(indices.end(), {corner[0], side, side + 2, side, corner[1], side + 1, side + 2, side + 1,
		                               corner[2], side, side + 1, side + 2});
	}
	std::vector<Mesh::Part> parts = inMesh.Parts();
	for (Mesh::Part& part : parts)
	{
		part = {part.First * 4, part.Count * 4};
	}
	auto mesh = std::make_unique<Mesh>();
	mesh->SetGeometry(vertices, indices, std::move(parts));
	return mesh;
}

const void* At(std::size_t inOffset)
{
	return reinterpret_cast<const void*>(inOffset);
}

void DescribeVertices()
{
	const GLsizei size = sizeof(DeviceVertex);
	glVertexAttribPointer(POSITION_ATTRIBUTE, 3, GL_FLOAT, GL_FALSE, size, At(offsetof(DeviceVertex, Position)));
	glVertexAttribPointer(NORMAL_ATTRIBUTE, 4, GL_BYTE, GL_TRUE, size, At(offsetof(DeviceVertex, Normal)));
	glVertexAttribPointer(UV_ATTRIBUTE, 4, GL_FLOAT, GL_FALSE, size, At(offsetof(DeviceVertex, Uv)));
	glVertexAttribPointer(COLOR_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, At(offsetof(DeviceVertex, Color)));
	glVertexAttribIPointer(BONES_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, size, At(offsetof(DeviceVertex, Bones)));
	glVertexAttribPointer(FINISH_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size, At(offsetof(DeviceVertex, Finish)));
	for (GLuint place = POSITION_ATTRIBUTE; place <= REFLECTION_PROBE_ATTRIBUTE; ++place)
	{
		glEnableVertexAttribArray(place);
		glVertexAttribDivisor(place, place >= ROWS_ATTRIBUTE ? 1 : 0);
	}
}

void Upload(const Mesh& inMesh, const DeviceMesh& inDevice)
{
	// Reused between calls, since some meshes change every frame.
	static std::vector<DeviceVertex> vertices;
	vertices.clear();
	vertices.reserve(inMesh.Vertices().size());
	for (const MeshVertex& vertex : inMesh.Vertices())
	{
		const auto byte = [](float inValue) { return static_cast<std::int8_t>(std::lround(inValue * 127.0f)); };
		vertices.push_back({vertex.Position,
		                    {byte(vertex.Normal.X), byte(vertex.Normal.Y), byte(vertex.Normal.Z), 0},
		                    vertex.Uv,
		                    vertex.LightmapUv,
		                    vertex.Color,
		                    {vertex.Bones[0], vertex.Bones[1], vertex.FirstWeight, vertex.Tint},
		                    vertex.Finish});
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

const Mesh& MeshCache::Tessellate(const Mesh& inMesh, float inLength)
{
	if (inLength < 5.0f || inMesh.Indices().size() > MAX_INDICES_TO_REFINE)
	{
		return inMesh;
	}
	DeviceMesh* device = FindDevice(inMesh);
	if (device->FinerVersion != inMesh.Version())
	{
		device->FinerVersion = inMesh.Version();
		device->Finer = {};
	}
	const std::size_t steps = inLength < 12.0f ? 1 : 2;
	for (std::size_t i = 0; i < steps; ++i)
	{
		if (device->Finer[i] == nullptr)
		{
			device->Finer[i] = Subdivide(i == 0 ? inMesh : *device->Finer[i - 1]);
		}
	}
	return *device->Finer[steps - 1];
}

void MeshCache::Bind(const Mesh& inMesh)
{
	DeviceMesh* device = FindDevice(inMesh);
	const bool isNew = device->Version == 0;
	glBindVertexArray(device->Array.Name());
	// Accessing the vertices may first read the mesh's file, which counts as a change.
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

void MeshCache::PointAtInstances(std::size_t inOffset)
{
	const GLsizei size = sizeof(MeshInstance);
	for (std::size_t row = 0; row < 3; ++row)
	{
		const std::size_t place = inOffset + row * 4 * sizeof(float);
		glVertexAttribPointer(static_cast<GLuint>(ROWS_ATTRIBUTE + row), 4, GL_FLOAT, GL_FALSE, size, At(place));
		glVertexAttribPointer(static_cast<GLuint>(AMBIENT_ATTRIBUTE + row), 4, GL_FLOAT, GL_FALSE, size,
		                      At(place + offsetof(MeshInstance, Irradiance)));
	}
	glVertexAttribPointer(INSTANCE_COLOR_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size,
	                      At(inOffset + offsetof(MeshInstance, Color)));
	glVertexAttribPointer(EMISSION_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, GL_TRUE, size,
	                      At(inOffset + offsetof(MeshInstance, Emission)));
	glVertexAttribIPointer(LIGHTS_ATTRIBUTE, 4, GL_UNSIGNED_BYTE, size, At(inOffset + offsetof(MeshInstance, Lights)));
	glVertexAttribIPointer(REFLECTION_PROBE_ATTRIBUTE, 1, GL_UNSIGNED_INT, size,
	                       At(inOffset + offsetof(MeshInstance, ReflectionProbe)));
}

} // namespace engine
