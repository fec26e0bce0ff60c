# Builds the setup script again, with -Compile also the setup program, into Installers beside the manifest.
param ([Parameter(Mandatory = $true)] [string] $Manifest, [switch] $Compile)

$arguments = @("--manifest", $Manifest, "--platform", "windows")
if ($Compile) { $arguments += "--compile" }

& python (Join-Path $PSScriptRoot "build_installer.py") @arguments
exit $LASTEXITCODE
