#!/bin/sh
# build_plugin_installer_macos.sh MANIFEST: builds the package again, into Installers beside the manifest.
exec python3 "$(dirname "$0")/build_installer.py" --manifest "${1:?which manifest?}" --platform macos
