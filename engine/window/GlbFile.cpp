#include "engine/window/GlbFile.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/maths/Matrix4.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <stdexcept>

namespace engine
{

namespace
{

// An error in the file that is being read.
class ModelError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

void Demand(bool inIsFine, const std::string& inProblem)
{
	if (!inIsFine)
	{
		throw ModelError(inProblem);
	}
}

template <class T>
const T& At(const std::vector<T>& inList, int inIndex, const char* inWhat)
{
	Demand(inIndex >= 0 && static_cast<std::size_t>(inIndex) < inList.size(), std::string("it lacks a ") + inWhat);
	return inList[static_cast<std::size_t>(inIndex)];
}

template <class Number>
constexpr int COMPONENT_TYPE = 0;
template <>
constexpr int COMPONENT_TYPE<float> = TINYGLTF_COMPONENT_TYPE_FLOAT;
template <>
constexpr int COMPONENT_TYPE<std::int8_t> = TINYGLTF_COMPONENT_TYPE_BYTE;
template <>
constexpr int COMPONENT_TYPE<std::uint8_t> = TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE;
template <>
constexpr int COMPONENT_TYPE<std::uint16_t> = TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT;
template <>
constexpr int COMPONENT_TYPE<std::uint32_t> = TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT;

// glTF is right-handed and our world left-handed, so x is mirrored.
Vector3 Mirror(const std::array<float, 3>& inValue)
{
	return {-inValue[0], inValue[1], inValue[2]};
}

Matrix4 Mirror(Matrix4 inMatrix)
{
	for (const std::size_t place : {1u, 2u, 3u, 4u, 8u, 12u})
	{
		inMatrix.M[place] = -inMatrix.M[place];
	}
	return inMatrix;
}

Matrix4 FindPose(const tinygltf::Node& inNode)
{
	const auto vector = [](const std::vector<double>& inValues, const Vector3& inElse) {
		return inValues.size() != 3 ? inElse
		                            : Vector3{static_cast<float>(inValues[0]), static_cast<float>(inValues[1]),
		                                      static_cast<float>(inValues[2])};
	};
	Matrix4 pose;
	if (inNode.matrix.size() == pose.M.size())
	{
		std::transform(inNode.matrix.begin(), inNode.matrix.end(), pose.M.begin(),
		               [](double inValue) { return static_cast<float>(inValue); });
		return Mirror(pose);
	}
	Quaternion rotation;
	if (const std::vector<double>& turn = inNode.rotation; turn.size() == 4)
	{
		rotation = {static_cast<float>(turn[0]), static_cast<float>(turn[1]), static_cast<float>(turn[2]),
		            static_cast<float>(turn[3])};
	}
	return Mirror(Matrix4::FromPose(vector(inNode.translation, {}), rotation, vector(inNode.scale, Vector3::One())));
}

// Merges all meshes of a file into one, grouped by material.
class ModelReader
{
public:
	explicit ModelReader(const tinygltf::Model& inModel) : m_Model(inModel), m_Indices(inModel.materials.size()) {}

	void Read(Mesh& outMesh);

private:
	void AddNode(int inNode, const Matrix4& inParent, int inDepth);
	void AddPart(const tinygltf::Primitive& inPart, const Matrix4& inPose, bool inIsSkinned);
	void AddIndices(const tinygltf::Primitive& inPart, std::uint32_t inFirst, std::uint32_t inCount);
	void ReadSkin(int inSkin);
	static void Follow(const std::array<std::uint8_t, 4>& inBones, const std::array<std::uint8_t, 4>& inWeights,
	                   MeshVertex& outVertex);

	// Returns the values of an accessor, after checking that the file contains them.
	template <class Number, std::size_t Count>
	std::vector<std::array<Number, Count>> Values(int inAccessor) const;
	// Returns an attribute that all vertices must have.
	template <class Number, std::size_t Count>
	std::vector<std::array<Number, Count>> Attribute(const tinygltf::Primitive& inPart, const char* inName,
	                                                 std::size_t inVertices) const;
	// Like Attribute, but returns floats, which the file may also store as normalised integers of type Number.
	template <class Number, std::size_t Count>
	std::vector<std::array<float, Count>> Fractions(const tinygltf::Primitive& inPart, const char* inName,
	                                                std::size_t inVertices) const;

	const tinygltf::Model& m_Model;
	std::vector<MeshVertex> m_Vertices;
	std::vector<std::vector<std::uint32_t>> m_Indices; // per material
	std::vector<MeshBone> m_Bones;
	int m_Skin = -1;
};

template <class Number, std::size_t Count>
std::vector<std::array<Number, Count>> ModelReader::Values(int inAccessor) const
{
	using Value = std::array<Number, Count>;
	const tinygltf::Accessor& accessor = At(m_Model.accessors, inAccessor, "list of values");
	const tinygltf::BufferView& view = At(m_Model.bufferViews, accessor.bufferView, "part of its data");
	const std::vector<unsigned char>& data = At(m_Model.buffers, view.buffer, "data block").data;
	Demand(accessor.componentType == COMPONENT_TYPE<Number> && !accessor.sparse.isSparse &&
	           tinygltf::GetNumComponentsInType(static_cast<std::uint32_t>(accessor.type)) == static_cast<int>(Count),
	       "a list of values has an unforeseen type");
	const std::size_t stride = view.byteStride != 0 ? view.byteStride : sizeof(Value);
	const std::size_t start = view.byteOffset + accessor.byteOffset;
	Demand(start <= data.size() && stride >= sizeof(Value) && accessor.count <= (data.size() - start) / sizeof(Value) &&
	           (accessor.count == 0 || (accessor.count - 1) * stride + sizeof(Value) <= data.size() - start),
	       "it ends before its data do");
	std::vector<Value> values(accessor.count);
	for (std::size_t i = 0; i < values.size(); ++i)
	{
		std::memcpy(&values[i], data.data() + start + i * stride, sizeof(Value));
	}
	return values;
}

template <class Number, std::size_t Count>
std::vector<std::array<Number, Count>> ModelReader::Attribute(const tinygltf::Primitive& inPart, const char* inName,
                                                              std::size_t inVertices) const
{
	const auto found = inPart.attributes.find(inName);
	Demand(found != inPart.attributes.end(), std::string("its vertices have no ") + inName);
	std::vector<std::array<Number, Count>> values = Values<Number, Count>(found->second);
	Demand(values.size() == inVertices, std::string("not every vertex has a ") + inName);
	return values;
}

template <class Number, std::size_t Count>
std::vector<std::array<float, Count>> ModelReader::Fractions(const tinygltf::Primitive& inPart, const char* inName,
                                                             std::size_t inVertices) const
{
	const auto found = inPart.attributes.find(inName);
	if (found == inPart.attributes.end() ||
	    At(m_Model.accessors, found->second, "list of values").componentType != COMPONENT_TYPE<Number>)
	{
		return Attribute<float, Count>(inPart, inName, inVertices);
	}
	const auto whole = Attribute<Number, Count>(inPart, inName, inVertices);
	std::vector<std::array<float, Count>> fractions(whole.size());
	for (std::size_t i = 0; i < whole.size(); ++i)
	{
		std::transform(whole[i].begin(), whole[i].end(), fractions[i].begin(), [](Number inNumber) {
			return static_cast<float>(inNumber) / static_cast<float>(std::numeric_limits<Number>::max());
		});
	}
	return fractions;
}

void ModelReader::AddNode(int inNode, const Matrix4& inParent, int inDepth)
{
	constexpr int DEEPEST = 64;
	Demand(inDepth < DEEPEST, "its nodes stand in a circle");
	const tinygltf::Node& node = At(m_Model.nodes, inNode, "node");
	const Matrix4 pose = inParent * FindPose(node);
	if (node.mesh >= 0)
	{
		const bool isSkinned = node.skin >= 0;
		if (isSkinned && node.skin != m_Skin)
		{
			ReadSkin(node.skin);
		}
		for (const tinygltf::Primitive& part : At(m_Model.meshes, node.mesh, "mesh").primitives)
		{
			// The pose of a skinned mesh comes from its bones alone.
			AddPart(part, isSkinned ? Matrix4() : pose, isSkinned);
		}
	}
	for (const int child : node.children)
	{
		AddNode(child, pose, inDepth + 1);
	}
}

void ModelReader::ReadSkin(int inSkin)
{
	Demand(m_Skin < 0, "it has more than one skin");
	m_Skin = inSkin;
	const tinygltf::Skin& skin = At(m_Model.skins, inSkin, "skin");
	const std::vector<std::array<float, 16>> toBones = Values<float, 16>(skin.inverseBindMatrices);
	Demand(toBones.size() == skin.joints.size() && toBones.size() <= Mesh::MAX_BONES,
	       "its skin has too many bones, or not a matrix for each");
	for (std::size_t i = 0; i < toBones.size(); ++i)
	{
		m_Bones.push_back({At(m_Model.nodes, skin.joints[i], "bone").name, Mirror(Matrix4{toBones[i]})});
	}
}

void ModelReader::Follow(const std::array<std::uint8_t, 4>& inBones, const std::array<std::uint8_t, 4>& inWeights,
                         MeshVertex& outVertex)
{
	std::size_t count = 0;
	for (std::size_t i = 0; i < inWeights.size(); ++i)
	{
		if (inWeights[i] > 0)
		{
			Demand(count < outVertex.Bones.size(), "a vertex follows more than two bones");
			outVertex.FirstWeight = count == 0 ? inWeights[i] : outVertex.FirstWeight;
			outVertex.Bones[count++] = inBones[i];
		}
	}
}

void ModelReader::AddPart(const tinygltf::Primitive& inPart, const Matrix4& inPose, bool inIsSkinned)
{
	Demand(inPart.mode == TINYGLTF_MODE_TRIANGLES, "it has other things than triangles");
	const auto place = inPart.attributes.find("POSITION");
	Demand(place != inPart.attributes.end(), "its vertices have no POSITION");
	const auto positions = Values<float, 3>(place->second);
	const std::size_t count = positions.size();
	const auto normals = Fractions<std::int8_t, 3>(inPart, "NORMAL", count);
	const auto colors = Attribute<std::uint8_t, 4>(inPart, "COLOR_0", count);
	const auto finishes = Attribute<std::uint8_t, 4>(inPart, "_FINISH", count);
	const auto find = [&](const char* inName) {
		return inPart.attributes.contains(inName) ? Fractions<std::uint16_t, 2>(inPart, inName, count)
		                                          : std::vector<std::array<float, 2>>(count, {0.0f, 1.0f});
	};
	const auto uvs = find("TEXCOORD_0");
	const auto lightmapUvs = find("TEXCOORD_1");
	const auto first = static_cast<std::uint32_t>(m_Vertices.size());
	m_Vertices.reserve(m_Vertices.size() + count);
	for (std::size_t i = 0; i < count; ++i)
	{
		MeshVertex& vertex = m_Vertices.emplace_back();
		vertex.Position = inPose.MultiplyPoint(Mirror(positions[i]));
		vertex.Normal = inPose.MultiplyDirection(Mirror(normals[i])).Normalized();
		Demand(std::isfinite(vertex.Position.SquaredLength()), "a vertex stands nowhere");
		vertex.Color = colors[i];
		vertex.Finish = finishes[i];
		// glTF counts texture rows from the top.
		vertex.Uv = {uvs[i][0], 1.0f - uvs[i][1]};
		vertex.LightmapUv = {lightmapUvs[i][0], 1.0f - lightmapUvs[i][1]};
	}
	if (inIsSkinned)
	{
		const auto bones = Attribute<std::uint8_t, 4>(inPart, "JOINTS_0", count);
		const auto weights = Attribute<std::uint8_t, 4>(inPart, "WEIGHTS_0", count);
		for (std::size_t i = 0; i < count; ++i)
		{
			MeshVertex& vertex = m_Vertices[first + i];
			Follow(bones[i], weights[i], vertex);
			Demand(std::max(vertex.Bones[0], vertex.Bones[1]) < m_Bones.size(), "a vertex follows a missing bone");
		}
	}
	AddIndices(inPart, first, static_cast<std::uint32_t>(count));
}

void ModelReader::AddIndices(const tinygltf::Primitive& inPart, std::uint32_t inFirst, std::uint32_t inCount)
{
	At(m_Model.materials, inPart.material, "material");
	std::vector<std::uint32_t>& indices = m_Indices[static_cast<std::size_t>(inPart.material)];
	const std::size_t start = indices.size();
	const auto add = [&](const auto& inValues) {
		for (const auto& value : inValues)
		{
			Demand(value[0] < inCount, "a triangle has a missing corner");
			indices.push_back(inFirst + value[0]);
		}
	};
	if (At(m_Model.accessors, inPart.indices, "list of corners").componentType == COMPONENT_TYPE<std::uint32_t>)
	{
		add(Values<std::uint32_t, 1>(inPart.indices));
	}
	else
	{
		add(Values<std::uint16_t, 1>(inPart.indices));
	}
	Demand((indices.size() - start) % 3 == 0, "a triangle has a missing corner");
	// Mirroring has reversed the winding order.
	for (std::size_t i = start; i < indices.size(); i += 3)
	{
		std::swap(indices[i + 1], indices[i + 2]);
	}
}

void ModelReader::Read(Mesh& outMesh)
{
	for (const int node : At(m_Model.scenes, std::max(m_Model.defaultScene, 0), "scene").nodes)
	{
		AddNode(node, Matrix4(), 0);
	}
	std::vector<std::uint32_t> indices;
	std::vector<Mesh::Part> parts;
	for (std::size_t i = 0; i < m_Indices.size(); ++i)
	{
		const std::string& name = m_Model.materials[i].name;
		const std::shared_ptr<Material> material = Resources::Load<Material>(name);
		Demand(material != nullptr, "there is no usable material '" + name + "'");
		parts.push_back(
		    {static_cast<std::uint32_t>(indices.size()), static_cast<std::uint32_t>(m_Indices[i].size()), material});
		indices.insert(indices.end(), m_Indices[i].begin(), m_Indices[i].end());
	}
	Demand(!indices.empty(), "it has no triangles");
	outMesh.SetBones(std::move(m_Bones));
	outMesh.SetGeometry(m_Vertices, indices, std::move(parts));
}

} // namespace

bool GlbFile::Read(const std::string& inFile, Mesh& outMesh)
{
	try
	{
		tinygltf::Model model;
		std::string error;
		std::string warning;
		const bool isFine = tinygltf::TinyGLTF().LoadBinaryFromFile(&model, &error, &warning, inFile);
		std::replace(error.begin(), error.end(), '\n', ' ');
		Demand(isFine, error.empty() ? "it ends too early" : error);
		ModelReader(model).Read(outMesh);
		return true;
	}
	catch (const std::exception& problem)
	{
		Log::Error("The model " + inFile + " is unusable: " + problem.what());
		return false;
	}
}

} // namespace engine
