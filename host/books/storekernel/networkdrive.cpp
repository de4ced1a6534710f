#include "host/books/storekernel/networkdrive.h"

#include <sys/vfs.h>

#include <algorithm>
#include <array>
#include <cstdint>

#include "host/ground/baseruntime/remotevalues.h"

namespace {

// As the system numbers its file systems: NFS, three of Windows shares, FUSE (SSH and desktop shares), 9P,
// AFS, Ceph, Coda, NetWare
constexpr std::array<uint32_t, 10> kNetworks = {0x6969,     0x517B,     0xFF534D42, 0xFE534D42, 0x65735546,
                                                0x01021997, 0x5346414F, 0x00C36400, 0x73757245, 0x564C};

}  // namespace

bool IsOnNetworkDrive(const std::string& path) {
    Util::TString isTold;  // of a file system that is not listed here
    if (FileSystem::SORVEL::GetValue2("COMPANY_FILE", "OnNetworkDrive", isTold)) return isTold == "1";
    struct statfs system {};
    return statfs(path.c_str(), &system) == 0 &&
           std::ranges::find(kNetworks, uint32_t(system.f_type)) != kNetworks.end();
}
