// Meshes what a .model file describes, and bakes the light of its land. The build runs it:
//
//   make-model content/models/cups.model made-models/cups.made
//
// writes made-models/cups/NAME.mesh for each model, and then their list. The language: content/models/README.md.
#include "Bake.h"
#include "Builder.h"

#include <fstream>
#include <future>
#include <iostream>

namespace models {
namespace {

// Stages 0 to 4. MakeLandscape reserves ground for as many stages as MakePlot builds, so both
// loops share the number.
constexpr int PLOT_STAGES = 5;

void Write(const std::filesystem::path& file, const std::string& bytes) {
    // Without the flush the last bytes would go out in the destructor, after the test, and a full
    // disk would pass unnoticed.
    if (!(std::ofstream(file, std::ios::binary) << bytes << std::flush))
        throw std::runtime_error(file.string() + ": can't be written");
}

// The model file is read in the constructor, so a mistake in it throws before MakeAll clears the
// folder.
class Maker {
public:
    Maker(const std::filesystem::path& source, std::filesystem::path folder)
        : _file(source), _folder(std::move(folder)) {}

    std::string MakeAll() {
        // Files of models that have since been renamed or dropped must not linger.
        std::filesystem::remove_all(_folder);
        std::filesystem::create_directories(_folder);
        for (const auto& [name, model] : _file.models) {
            Builder builder(_file);
            builder.Add(model);
            _list += WriteMesh(name, PlainMesh(builder.faces));
        }
        for (const auto& [name, model] : _file.baked) {
            Builder builder(_file);
            builder.Add(model);
            _list += WriteBaked(name, std::move(builder.faces), Ground::PATCH);
        }
        MakeLandscape();
        return _list;
    }

private:
    std::string WriteMesh(const std::string& name, const platform::MeshData& mesh) const {
        Write(_folder / (name + ".mesh"), mesh.Encode());
        return name + ": " + std::to_string(mesh.indices.size() / 3) + " triangles\n";
    }

    std::string WriteBaked(const std::string& name, Faces faces, Ground ground) const {
        const Baked baked = Bake(std::move(faces), ground);
        Write(_folder / (name + ".light"), baked.standing.Encode());
        Write(_folder / (name + ".ground"), baked.ground.Encode());
        return WriteMesh(name, baked.mesh);
    }

    // The land keeps its trees off all that a plot will ever need. There the plot has its own, which give way as it
    // grows.
    void MakeLandscape() {
        std::map<std::string, Footprint> reserved;
        Footprint allReserved, built;
        for (const auto& [name, plot] : _file.plots) {
            Builder builder(_file);
            builder.mayScatterAt = [](vec3) { return false; };
            // One builder takes all the stages, so that its footprint gathers the ground of each.
            for (int stage = 0; stage < PLOT_STAGES; ++stage) builder.Add(plot, stage);
            allReserved.Add(reserved[name] = builder.footprint);
        }
        for (const auto& [name, land] : _file.lands) {
            // The bare one scatters nothing, so that built tells the plots where the land's fixed
            // things stand, not its trees.
            Builder bare(_file), builder(_file);
            bare.mayScatterAt = [](vec3) { return false; };
            bare.Add(land);
            built.Add(bare.footprint);
            builder.footprint = allReserved;
            builder.Add(land);
            _list += WriteBaked(name, std::move(builder.faces), Ground::WHOLE);
        }
        // This starts only once built is complete, since the tasks read it without a lock. A
        // future from std::async waits in its destructor, and plots is destroyed before reserved
        // and built, so the references stay good even if a get throws.
        std::vector<std::future<std::string>> plots;
        for (const auto& [name, own] : reserved)
            plots.push_back(
                std::async(std::launch::async, &Maker::MakePlot, this, name, std::cref(own), std::cref(built)));
        // The results are taken in name order, whichever task ends first, so the list keeps its
        // order. An error in a plot is thrown again here.
        for (auto& plot : plots) _list += plot.get();
    }

    std::string MakePlot(const std::string& name, const Footprint& own, const Footprint& land) const {
        // house# gives house0 to house4. With no mark the stages would write over each other's
        // files.
        const size_t mark = name.find('#');
        if (mark == name.npos) throw std::runtime_error("plot " + name + ": a # for its stage expected");
        std::string list;
        for (int stage = 0; stage < PLOT_STAGES; ++stage) {
            Builder builder(_file);
            builder.footprint = land;
            builder.mayScatterAt = [&](vec3 at) { return own.Covers(at); };
            builder.Add(_file.plots.at(name), stage);
            list += WriteBaked(std::string(name).replace(mark, 1, std::to_string(stage)), builder.faces, Ground::PATCH);
        }
        return list;
    }

    const ModelFile _file;
    const std::filesystem::path _folder;
    std::string _list;
};

}  // namespace
}  // namespace models

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "make-model NAME.model NAME.made\n";
        return 2;
    }
    try {
        const std::filesystem::path list = arguments[2];
        // The folder that MakeAll deletes and makes anew is this name without its extension. A
        // name that has none, such as content/models, would stay as it is and be deleted itself.
        if (list.extension() != ".made")
            throw std::runtime_error(list.string() + ": a name that ends in .made expected");
        models::Write(list, models::Maker(arguments[1], std::filesystem::path(list).replace_extension()).MakeAll());
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
