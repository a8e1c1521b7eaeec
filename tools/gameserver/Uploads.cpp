#include <string>

#include "GameServer.h"
#include "engine/data/FileWriter.h"
#include "protocol/error_code.pb.h"
#include "protocol/helpers.pb.h"

using namespace QuorraKit::Network::API::Protocol;

// Pictures that players upload to share them. They lie in "uploads" in the server's folder, and whoever has
// the address can look at them.
static const Topic uploads([](GameServer& server) {
    server.On<CUploadFile, SUploadFile>([&](const CUploadFile& request, SUploadFile& answer, const Visitor&) {
        const File& file = request.file();
        if (file.file_type() != "jpg" || !file.file_data().starts_with("\xFF\xD8\xFF"))
            return PARAMETER_ERROR;
        const std::string name = GameServer::MadeByChance() + ".jpg";
        FileWriter::Replace(server.Folder() / "uploads" / name, file.file_data());
        answer.set_file_rul(server.Address() + "/uploads/" + name);
        return SUCCESS;
    });
});
