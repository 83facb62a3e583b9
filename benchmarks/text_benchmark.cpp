/*
 * Measures shaping a text, laying it out and adding it to a mesh. KnownLabel repeats one text,
 * while the other two change a number so that no text occurs twice within a run.
 */
#include "engine/render/mesh_builder.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_mesh.h"

#include <benchmark/benchmark.h>

namespace Engine {
namespace {

void BuildMesh(MeshBuilder& mesh, std::string_view source) {
    // One builder serves all iterations, so it must be emptied first, or the texts would pile up
    // in it.
    mesh.Reset();
    AddTextToMesh(mesh, TextLayout(ShapedText::Of(source), {.bounds = {0, 0, 600, 100}}), {});
    benchmark::DoNotOptimize(mesh);
}

void KnownLabel(benchmark::State& state) {
    MeshBuilder mesh;
    for (auto _ : state)
        BuildMesh(mesh, "Town Hall <b>100000</b>");
}

void NewLabel(benchmark::State& state) {
    MeshBuilder mesh;
    int number = 100'000;
    for (auto _ : state)
        BuildMesh(mesh, "Town Hall <b>" + std::to_string(++number) + "</b>");
}

void NewMegabyte(benchmark::State& state) {
    std::string source;
    // Adds whole sentences, so the text ends slightly above a million bytes.
    while (source.size() < 1'000'000)
        source += "The quick <b>brown</b> fox 🦊 jumps over the lazy dog. ";
    MeshBuilder mesh;
    int number = 0;
    for (auto _ : state)
        BuildMesh(mesh, std::to_string(++number) + source);
}

BENCHMARK(KnownLabel)->Name("Text/KnownLabel")->Unit(benchmark::kMicrosecond);
BENCHMARK(NewLabel)->Name("Text/NewLabel")->Unit(benchmark::kMicrosecond);
BENCHMARK(NewMegabyte)->Name("Text/NewMegabyte")->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Engine
